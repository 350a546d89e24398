namespace Engine;

/// The controls below its object are one stop for the Tab key. The arrow keys lead from one to the next.
public sealed class FocusRow : Component
{
    /// Where the keys were last, to come back to.
    internal IFocusable? Current { get; set; }
}
