namespace Orvo.Core;

public enum ObservableSubscription
{
    /// <summary>Is only called for later changes.</summary>
    Cold = 0,

    /// <summary>Is also called at once with the current value.</summary>
    Hot = 1,
}
