namespace Modules.Init;

using Orvo.Core;

/// The device that may write a learner's profile.
public record struct SessionDescriptor(string? deviceName, string? deviceModel, string? timestamp, string? owner);

/// True while that is this device.
public interface IExclusiveSession : IObservable<(bool IsOwner, SessionDescriptor Session)>
{
    /// Claims the session for this device.
    void Renew();
}

/// For controls that offer to go on here.
public sealed class RenewSessionBehaviour : BasicBehaviour
{
    public void Renew() => ServiceManager.Get<IExclusiveSession>().Then(static session => session.Renew());
}
