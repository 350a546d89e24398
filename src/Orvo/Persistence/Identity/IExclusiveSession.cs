namespace Modules.Init;

using Orvo.Core;

/// <summary>Describes the device that may write a learner's profile.</summary>
public record struct SessionDescriptor(string? deviceName, string? deviceModel, string? timestamp, string? owner);

/// <summary>The right to write the learner's profile, which only one device has at a time. Observers learn whether this
/// device has it.</summary>
public interface IExclusiveSession : IObservable<(bool IsOwner, SessionDescriptor Session)>
{
    /// <summary>Claims the session for this device.</summary>
    void Renew();
}

/// <summary>Lets a button claim the session for this device.</summary>
public sealed class RenewSessionBehaviour : BasicBehaviour
{
    public void Renew() => ServiceManager.Get<IExclusiveSession>().Then(static session => session.Renew());
}
