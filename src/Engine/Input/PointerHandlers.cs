namespace Engine;

// Components that implement one of these are called when the pointer is on their object, or on one below it that
// doesn't handle the event itself.

public interface IPointerDown
{
    void PointerDown(PointerEvent pointer);
}

/// <summary>Called on the object that was pressed, wherever the pointer is released.</summary>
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

/// <summary>Called for a press that may become a drag, to stop what still moves from the previous one. If the press was
/// only for that, the handler sets <see cref="PointerEvent.Handled"/>, and there is no press or click.</summary>
public interface IPotentialDrag
{
    void PotentialDrag(PointerEvent pointer);
}

public interface IDragBegin
{
    void DragBegin(PointerEvent pointer);
}

/// <summary>Receives a drag until the pointer is released, wherever it goes.</summary>
public interface IDrag
{
    void Drag(PointerEvent pointer);
}

public interface IDragEnd
{
    void DragEnd(PointerEvent pointer);
}

/// <summary>Handles drags, but can leave those along one of the axes to the objects above.</summary>
public interface IAxisDrag : IDrag
{
    /// <summary>Whether it handles drags along this axis: 0 horizontal, 1 vertical.</summary>
    bool AcceptsDrag(int axis);
}

public interface IPointerWheel
{
    void PointerWheel(PointerEvent pointer);
}
