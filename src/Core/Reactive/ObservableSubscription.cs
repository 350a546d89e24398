namespace Orvo.Core;

/// <summary>Whether a new handler also gets the current value.</summary>
public enum ObservableSubscription
{
    /// <summary>The handler is only called for later changes.</summary>
    Cold = 0,

    /// <summary>The handler is also called at once with the current value.</summary>
    Hot = 1,
}
