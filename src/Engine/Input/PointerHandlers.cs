namespace Engine;

// Components that implement one of these hear of the pointer when it is on their object or on one below it that
// does not handle the event itself.

public interface IPointerDown
{
    void PointerDown(PointerEvent pointer);
}

public interface IPointerUp
{
    void PointerUp(PointerEvent pointer);
}

public interface IPointerClick
{
    void PointerClick(PointerEvent pointer);
}

public interface IPointerEnter
{
    void PointerEnter(PointerEvent pointer);
}

public interface IPointerExit
{
    void PointerExit(PointerEvent pointer);
}

public interface IDragBegin
{
    void DragBegin(PointerEvent pointer);
}

public interface IDrag
{
    void Drag(PointerEvent pointer);
}

public interface IDragEnd
{
    void DragEnd(PointerEvent pointer);
}

public interface IWheel
{
    void Wheel(PointerEvent pointer);
}
