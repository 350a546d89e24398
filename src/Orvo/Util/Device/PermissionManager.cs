using Orvo.Core.Persistence;
using Orvo.Remoting.Analytics;

namespace Orvo.Core.Utility;

public enum PermissionState
{
    Denied = -1,
    NotRequested = 0,
    Granted = 1,
}

/// <summary>Stores whether the user has granted a permission.</summary>
public abstract class PermissionManager : IObservable<PermissionState>
{
    private readonly ApplicationPersistentValue<int> _permissionState;

    protected PermissionManager(string key, PermissionState initialState = PermissionState.NotRequested)
    {
        _permissionState = new(key, (int)initialState);
        _permissionState.Subscribe(
            state => OnValueChanged.InvokeAll((PermissionState)state), ObservableSubscription.Hot);
    }

    public virtual PermissionState Value
    {
        get => (PermissionState)_permissionState.Value;
        protected set => _permissionState.Value = (int)value;
    }

    public virtual Action<PermissionState>? OnValueChanged { get; set; }

    protected string Key => _permissionState.Key;

    /// <summary>Asks the user, and stores the answer.</summary>
    public abstract Promise<PermissionState> Request();
}

/// <summary>A permission for which a callback asks the user.</summary>
public sealed class RequestDelegatePermissionManager(
    string permissionStateKey, Func<Promise<PermissionState>> requestDelegate,
    PermissionState initialState = PermissionState.NotRequested) : PermissionManager(permissionStateKey, initialState)
{
    public override Promise<PermissionState> Request() => requestDelegate().Then(Answer);

    /// <summary>Stores and reports an answer, also that of a user who decides without being asked.</summary>
    public PermissionState Answer(PermissionState response)
    {
        Analytics.Track(new PermissionEvent { Key = Key, Response = response });
        Value = response;
        return response;
    }

    public sealed class PermissionEvent : ITypedEvent
    {
        public string Key = "";
        public PermissionState Response;
    }
}
