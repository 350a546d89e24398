using Backend;
using Modules.Init;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

/// <summary>Whoever signs in last claims the profile; every other device hears of it.</summary>
public sealed class FirebaseExclusiveSession : Observable<(bool IsOwner, SessionDescriptor Session)>, IExclusiveSession
{
    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(5);

    private readonly string _myId = UniqueIdentifier.Generate();
    private readonly Stage _stage = Stage.Running;
    private DatabaseReference? _ownerNode;
    private DatabaseReference? _subscribedNode;

    /// <summary>Our own claim until it is written.</summary>
    private SessionDescriptor? _pendingSession;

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

    /// <summary>Losing the session to another device is heard even if the claim could not be written.</summary>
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

    /// <summary>Tries again until it is written, or until the node is another's or somebody else has claimed
    /// it.</summary>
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
        // Until the cloud knows, another device may have the last word.
        Stage.GetState<ProfileWrites>().Claim = (node.Child(nameof(session.owner)), "");
        if (!await Write(node, session))
            Retry(node, session).LogErrors();
    }

    private async Task Retry(DatabaseReference node, SessionDescriptor session)
    {
        do
            await Task.Delay(RetryDelay, _stage.Clock.Provider);
        while (Equals(node, _ownerNode) && Value.Session == session && !await Write(node, session));
    }

    private async Task<bool> Write(DatabaseReference node, SessionDescriptor session)
    {
        try
        {
            await node.SetRawJsonValueAsync(JsonRecord.ToJson(session).ToJson());
            if (_pendingSession == session)
            {
                _pendingSession = null;
                Stage.GetState<ProfileWrites>().Claim = (node.Child(nameof(session.owner)), _myId);
            }

            return true;
        }
        catch (CloudException error)
        {
            Log.Warning("[Session] Not claimed: " + error.Message);
            return false;
        }
    }

    private void UpdateLocalValue(SessionDescriptor session) => Value = (session.owner == _myId, session);

    private void UpdateRemoteValue(DatabaseEvent change)
    {
        if (change.Error is { } refusal)
        {
            // Whoever logs out may not read here any more.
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
            // Whoever was there before a claim that could not be written yet is no other device.
            if (_pendingSession is not { } claim || string.CompareOrdinal(session.timestamp, claim.timestamp) >= 0)
                UpdateLocalValue(session);
        }
        catch (FormatException error)
        {
            Log.Error(error.ToString());
        }
    }
}
