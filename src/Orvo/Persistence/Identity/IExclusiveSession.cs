namespace Modules.Init;

using Orvo.Core;

/// <summary>The device that may write a learner's profile.</summary>
public record struct SessionDescriptor(string? deviceName, string? deviceModel, string? timestamp, string? owner);

/// <summary>True while that is this device.</summary>
public interface IExclusiveSession : IObservable<(bool IsOwner, SessionDescriptor Session)>
{
    /// <summary>Claims the session for this device.</summary>
    void Renew();
}

/// <summary>For controls that offer to go on here.</summary>
public sealed class RenewSessionBehaviour : BasicBehaviour
{
    public void Renew() => ServiceManager.Get<IExclusiveSession>().Then(static session => session.Renew());
}
