using System.Text.Json.Serialization;
using Orvo.Core.Extensions;
using Orvo.Core.Persistence;

namespace Orvo.Core;

/// <summary>Provides the device's user, together with the password for the next sign-in.</summary>
public interface IUserIdentityConnector
{
    Action<UserIdentity, string?>? OnUserIdentityChanged { get; set; }

    UserIdentity Identity { get; }

    string? Password { get; }

    /// <summary>Called after a sign-in or sign-out, to store the user and notify the listeners.</summary>
    void OnUserAuthenticationChanged(IUserIdentity identity, string? password);
}

/// <summary>Stores the device's user in two records: a readable one with the mail address, and an encrypted one with
/// the id and password for the next sign-in.</summary>
public sealed class UserIdentityConnector : BasicObject, IUserIdentityConnector
{
    /// <summary>The version of the records' format.</summary>
    private const int Version = 1;

    private IPersistentValue<PublicUserIdentity?>? _publicIdentity;
    private IPersistentValue<PrivateUserIdentity?>? _privateIdentity;

    /// <summary>The readable record. It is stored under the lower-case names; the timestamp is in UTC ticks.</summary>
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

    /// <summary>Loads the stored user as soon as both records are available, and resolves when that is done.</summary>
    public Promise<UserIdentityConnector> Begin(
        Promise<IPersistentValue<PublicUserIdentity?>> publicIdentityPromise,
        Promise<IPersistentValue<PrivateUserIdentity?>> privateIdentityPromise)
    {
        publicIdentityPromise
            .Then(publicIdentity => privateIdentityPromise.Then(
                privateIdentity => Begin(publicIdentity, privateIdentity)))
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

    /// <summary>Overwrites both records with empty ones.</summary>
    public void FlushData()
    {
        _publicIdentity?.Value = new();
        _privateIdentity?.Value = new();
    }

    /// <summary>Changes the user's id and notifies the listeners, so that developers can test a change of
    /// account.</summary>
    public void SimulateIdChange(string id)
    {
        Identity = new() { Email = Identity.Email, Uid = id };
        Store(Identity);
        OnUserIdentityChanged?.Invoke(Identity, Password);
    }

    /// <summary>Returns the stored user, or null unless both records exist.</summary>
    public (UserIdentity Identity, string? Password)? Recall() =>
        _publicIdentity is { Exists: true, Value: { } publicIdentity }
            && _privateIdentity is { Exists: true, Value: { } privateIdentity }
            ? (new() { Email = publicIdentity.email, Uid = privateIdentity.uid }, privateIdentity.password)
            : null;

    public void Store(IUserIdentity identity)
    {
        var now = DateTime.UtcNow.Ticks;
        _privateIdentity?.Value = new(identity.Uid ?? "", Password ?? "", now, Version);
        _publicIdentity?.Value = new(identity.Email ?? "", now, Version);
    }

    /// <summary>Reads the stored user, or sets an empty one, and notifies the listeners.</summary>
    public void UpdateIdentity()
    {
        (Identity, Password) = Recall() ?? (new(), Password);
        OnUserIdentityChanged?.Invoke(Identity, Password);
    }

    private void Begin(
        IPersistentValue<PublicUserIdentity?> publicIdentity, IPersistentValue<PrivateUserIdentity?> privateIdentity)
    {
        _publicIdentity = publicIdentity;
        _privateIdentity = privateIdentity;
        Log.Message("UserIdentityConnector.Begin");
        if (!publicIdentity.Exists)
            publicIdentity.Value = new();
        if (!privateIdentity.Exists)
            privateIdentity.Value = new();
        (publicIdentity as IObservablePersistentValue<PublicUserIdentity?>)?.OnValueChanged += changed =>
        {
            if (changed == publicIdentity.Value)
                return;
            publicIdentity.Value = changed;
            UpdateIdentity();
        };
        UpdateIdentity();
        IdentityPromise.Resolve(Identity);
        BeginPromise.Resolve(this);
    }
}
