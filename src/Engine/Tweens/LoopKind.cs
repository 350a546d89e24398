namespace Engine;

public enum LoopKind
{
    /// Each loop starts over from the first value.
    Restart,

    /// Every second loop runs backwards.
    BackAndForth,

    /// Each loop goes on from where the last one ended.
    Continue,
}
