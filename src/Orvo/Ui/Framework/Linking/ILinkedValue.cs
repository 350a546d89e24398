namespace Orvo.UI;

/// A value that two components can have in common.
internal interface ILinkedValue
{
    /// The other one is of the same kind.
    void ConnectTo(object target);

    void Disconnect();
}
