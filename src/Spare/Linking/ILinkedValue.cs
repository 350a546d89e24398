namespace Orvo.UI;

/// <summary>A value that two components can have in common.</summary>
internal interface ILinkedValue
{
    /// <summary>The other one is of the same kind.</summary>
    void ConnectTo(object target);

    void Disconnect();
}
