namespace Orvo.UI;

/// <summary>A value that two components can share.</summary>
internal interface ILinkedValue
{
    /// <summary>Connects to another value of the same type.</summary>
    void ConnectTo(object target);

    void Disconnect();
}
