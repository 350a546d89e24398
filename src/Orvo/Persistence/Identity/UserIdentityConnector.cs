using System.Text.Json.Serialization;
using Orvo.Core.Extensions;
using Orvo.Core.Persistence;

namespace Orvo.Core;

public interface IUserIdentityConnector
{
    Action<UserIdentity, string?>? OnUserIdentityChanged { get; set; }

    UserIdentity Identity { get; }

    string? Password { get; }

    void OnUserAuthenticationChanged(IUserIdentity identity, string? password);
}

/// <summary>Stores the device's user: a readable record with the identity, and an encrypted one with which the user is
/// signed in again.</summary>
public sealed class UserIdentityConnector : BasicObject, IUserIdentityConnector
{
    private const int Version = 1;

    private IPersistentValue<PublicUserIdentity?>? _publicIdentity;
    private IPersistentValue<PrivateUserIdentity?>? _privateIdentity;

    /// <summary>The readable record. It is stored by the lower-case names, and its time is in UTC ticks.</summary>
    public sealed record PublicUserIdentity(string? email = null, long timestamp = 0, int version = 0)
    {
        [JsonIgnore]
        public string? Email { get => email; init => email = value; }

        [JsonIgnore]
        public DateTime Timestamp { get => new(timestamp, DateTimeKind.Utc); init => timestamp = value.Ticks; }

        [JsonIgnore]
        public int Version { get => version; init => version = value; }

        public override string ToString() =>
            $"[PublicUserIdentity email={email}, timestamp={timestamp}, version={version}]";
    }

    /// <summary>The encrypted record.</summary>
    public sealed record PrivateUserIdentity(
        string? uid = null, string? password = null, long timestamp = 0, int version = 0)
    {
        [JsonIgnore]
        public string? Uid { get => uid; init => uid = value; }

        [JsonIgnore]
        public string? Password { get => password; init => password = value; }

        [JsonIgnore]
        public DateTime Timestamp { get => new(timestamp, DateTimeKind.Utc); init => timestamp = value.Ticks; }

        [JsonIgnore]
        public int Version { get => version; init => version = value; }

        public override string ToString() =>
            $"[PrivateUserIdentity uid={uid}, password=***, " +
            $"timestamp={Timestamp.ToStandardizedString()}, version={version}]";
    }

    public Action<UserIdentity, string?>? OnUserIdentityChanged { get; set; }

    public UserIdentity Identity { get; private set; } = new();

    public string? Password { get; set; }

    public Promise<IUserIdentity> IdentityPromise { get; } = new();

    public Promise<UserIdentityConnector> BeginPromise { get; } = new();

    public Promise<UserIdentityConnector> Begin(
        Promise<IPersistentValue<PublicUserIdentity?>> publicIdentityPromise,
        Promise<IPersistentValue<PrivateUserIdentity?>> privateIdentityPromise)
    {
        publicIdentityPromise.Then(open => privateIdentityPromise.Then(hidden => Begin(open, hidden)))
            .Catch(error => BeginPromise.TryReject(error));
        return BeginPromise;
    }

    public void OnUserAuthenticationChanged(IUserIdentity identity, string? password)
    {
        if (Identity.Equals(identity) && string.IsNullOrEmpty(password) == string.IsNullOrEmpty(Password))
            return;
        Identity = new() { Email = identity.Email, Uid = identity.Uid, DisplayName = identity.DisplayName };
        Password = password;
        Store(Identity);
        OnUserIdentityChanged?.Invoke(Identity, Password);
    }

    public void FlushData()
    {
        _publicIdentity?.Value = new();
        _privateIdentity?.Value = new();
    }

    /// <summary>Changes the id, for tests by developers.</summary>
    public void SimulateIdChange(string id)
    {
        Identity = new() { Email = Identity.Email, Uid = id };
        Store(Identity);
        OnUserIdentityChanged?.Invoke(Identity, Password);
    }

    /// <summary>Returns the stored user, or null unless both records exist.</summary>
    public (UserIdentity Identity, string? Password)? Recall() =>
        _publicIdentity is { Exists: true, Value: { } open } && _privateIdentity is { Exists: true, Value: { } hidden }
            ? (new() { Email = open.email, Uid = hidden.uid }, hidden.password)
            : null;

    public void Store(IUserIdentity identity)
    {
        var now = DateTime.UtcNow.Ticks;
        _privateIdentity?.Value = new(identity.Uid ?? "", Password ?? "", now, Version);
        _publicIdentity?.Value = new(identity.Email ?? "", now, Version);
    }

    public void UpdateIdentity()
    {
        (Identity, Password) = Recall() ?? (new(), Password);
        OnUserIdentityChanged?.Invoke(Identity, Password);
    }

    private void Begin(IPersistentValue<PublicUserIdentity?> open, IPersistentValue<PrivateUserIdentity?> hidden)
    {
        _publicIdentity = open;
        _privateIdentity = hidden;
        Log.Message("UserIdentityConnector.Begin");
        if (!open.Exists)
            open.Value = new();
        if (!hidden.Exists)
            hidden.Value = new();
        (open as IObservablePersistentValue<PublicUserIdentity?>)?.OnValueChanged += changed =>
        {
            if (changed == open.Value)
                return;
            open.Value = changed;
            UpdateIdentity();
        };
        UpdateIdentity();
        IdentityPromise.Resolve(Identity);
        BeginPromise.Resolve(this);
    }
}
