namespace Orvo.Core;

public enum ObservableSubscription
{
    /// Hears only later changes.
    Cold = 0,

    /// Is also called at once with the current value.
    Hot = 1,
}
