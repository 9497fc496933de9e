/// A list of equal things: copies of a template, made once. Where they stand is up to the file's `<Grid>`.
#pragma once

#include "engine/core/Object.h"

namespace ku {

class UIList : public Component {
public:
    void MakeList(int count);

protected:
    /// Fills one of the copies, which are counted from 1.
    virtual void OnInstantiateNode(int /*index*/, Object& /*node*/) {}

private:
    Ref<Object> prefab, content;
    bool bMakeList = false;

    NAMES(UIList, prefab, content)
};

}  // namespace ku
