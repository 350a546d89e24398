namespace Engine;

/// <summary>How a tween is repeated.</summary>
public enum LoopKind
{
    /// <summary>Each loop starts over from the first value.</summary>
    Restart,

    /// <summary>Every second loop runs backwards.</summary>
    BackAndForth,

    /// <summary>Each loop continues from where the last one ended.</summary>
    Continue,
}
