namespace Engine;

// Components that implement one of these hear of the pointer when it is on their object or on one below it that
// does not handle the event itself.

public interface IPointerDown
{
    void PointerDown(PointerEvent pointer);
}

/// <summary>Heard wherever the pointer is released, by whom it was pressed on.</summary>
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

/// <summary>A press that may become a drag: time to stop what is still moving from the last one. If it was for that,
/// and somebody has marked it used, what lies below the pointer hears of no press and no click.</summary>
public interface IPotentialDrag
{
    void PotentialDrag(PointerEvent pointer);
}

public interface IDragBegin
{
    void DragBegin(PointerEvent pointer);
}

/// <summary>Whoever takes drags hears of them until the pointer is released, wherever it goes.</summary>
public interface IDrag
{
    void Drag(PointerEvent pointer);
}

public interface IDragEnd
{
    void DragEnd(PointerEvent pointer);
}

/// <summary>Takes only drags along some axis, and leaves the others to whoever is above it and takes those.</summary>
public interface IAxisDrag : IDrag
{
    /// <summary>0 across, 1 up and down.</summary>
    bool AcceptsDrag(int axis);
}

public interface IWheel
{
    void Wheel(PointerEvent pointer);
}
