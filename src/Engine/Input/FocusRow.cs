namespace Engine;

/// <summary>Makes the controls below its object one stop for the Tab key. The arrow keys lead from one to the
/// next.</summary>
public sealed class FocusRow : Component
{
    /// <summary>The control that the Tab key leads to: the one that had the focus last, unless another one was
    /// set.</summary>
    public IFocusable? Current { get; set; }

    /// <summary>Whether the controls stand below one another, and not side by side.</summary>
    public bool IsColumn { get; set; }

    /// <summary>Returns how far the key moves the focus in the row: -1, 1, or 0 for other keys.</summary>
    internal int StepOf(Key key)
    {
        var (back, forward) = IsColumn ? (Key.Up, Key.Down) : (Key.Left, Key.Right);
        return key == back ? -1 : key == forward ? 1 : 0;
    }
}
