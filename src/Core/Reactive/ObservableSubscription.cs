namespace Orvo.Core;

/// <summary>Whether a new handler also gets the current value.</summary>
public enum ObservableSubscription
{
    /// <summary>Is only called for later changes.</summary>
    Cold = 0,

    /// <summary>Is also called at once with the current value.</summary>
    Hot = 1,
}
