using Backend;
using Modules.Init;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

/// <summary>Lets one device at a time own the learner's profile. If two devices have changed the same value, that of
/// the owner is kept. The device that signs in last claims the profile, and all other devices are notified.</summary>
public sealed class FirebaseExclusiveSession : Observable<(bool IsOwner, SessionDescriptor Session)>, IExclusiveSession
{
    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(5);

    private readonly string _myId = UniqueIdentifier.Generate();
    private readonly Stage _stage = Stage.Running;
    private DatabaseReference? _ownerNode;
    private DatabaseReference? _subscribedNode;

    /// <summary>This device's claim until it is written.</summary>
    private SessionDescriptor? _pendingSession;

    /// <summary>The node in the learner's profile that names the owner. Null while nobody is signed in. Setting it
    /// claims the profile.</summary>
    public DatabaseReference? OwnerNode
    {
        get => _ownerNode;
        set
        {
            if (Equals(_ownerNode, value))
                return;
            _ownerNode = value;
            RenewAndSubscribe(value).LogErrors();
        }
    }

    public void Renew() => RenewAsync(_ownerNode).LogErrors();

    /// <summary>Claims the node, and then observes it, even if the claim couldn't be written yet.</summary>
    private async Task RenewAndSubscribe(DatabaseReference? node)
    {
        if (_subscribedNode is not null)
            _subscribedNode.ValueChanged -= UpdateRemoteValue;
        _subscribedNode = null;
        await RenewAsync(node);
        if (node is null || !Equals(node, _ownerNode) || _subscribedNode is not null)
            return;
        _subscribedNode = node;
        node.ValueChanged += UpdateRemoteValue;
    }

    /// <summary>Claims the node. If that fails, it is repeated until it succeeds, another node is set, or another
    /// device has claimed this one.</summary>
    private async Task RenewAsync(DatabaseReference? node)
    {
        var device = _stage.Host.Device;
        SessionDescriptor session = new(
            device.Name, device.Model, _stage.Clock.UtcNow.UtcDateTime.ToRoundTripString(),
            node is null ? null : _myId);
        _pendingSession = session;
        UpdateLocalValue(session);
        if (node is null)
            return;
        // Until the claim is written, the changes of another device take precedence.
        Stage.GetState<ProfileWriter>().OwnershipClaim = (node.Child(nameof(session.owner)), "");
        if (!await WriteClaim(node, session))
            RetryClaim(node, session).LogErrors();
    }

    private async Task RetryClaim(DatabaseReference node, SessionDescriptor session)
    {
        do
            await Task.Delay(RetryDelay, _stage.Clock.Provider);
        while (Equals(node, _ownerNode) && Value.Session == session && !await WriteClaim(node, session));
    }

    private async Task<bool> WriteClaim(DatabaseReference node, SessionDescriptor session)
    {
        try
        {
            await node.SetRawJsonValueAsync(JsonRecord.ToJson(session).ToJson());
            if (_pendingSession == session)
            {
                _pendingSession = null;
                Stage.GetState<ProfileWriter>().OwnershipClaim = (node.Child(nameof(session.owner)), _myId);
            }

            return true;
        }
        catch (CloudException error)
        {
            Log.Warning("[Session] This device can't claim the profile yet: " + error.Message);
            return false;
        }
    }

    private void UpdateLocalValue(SessionDescriptor session) => Value = (session.owner == _myId, session);

    private void UpdateRemoteValue(DatabaseEvent change)
    {
        if (change.Error is { } refusal)
        {
            // Expected after a log-out.
            if (refusal.Code == CloudError.PermissionDenied)
                Log.Message("[Session] " + refusal.Message);
            else
                Log.Warning("[Session] " + refusal.Message);
            return;
        }

        try
        {
            var json = JsonNode.Parse(change.Snapshot?.GetRawJsonValue() ?? "{}");
            var session = JsonRecord.FromJson<SessionDescriptor>(json);
            // While the claim isn't written, the node still names an earlier owner.
            if (_pendingSession is not { } claim || string.CompareOrdinal(session.timestamp, claim.timestamp) >= 0)
                UpdateLocalValue(session);
        }
        catch (FormatException error)
        {
            Log.Error(error.ToString());
        }
    }
}
