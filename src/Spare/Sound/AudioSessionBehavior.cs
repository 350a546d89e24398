/*
 * Wraps one AudioSession and passes callbacks, state and transport calls on to it. Init has to
 * come first, since it creates the session, and the forwarding members throw until then. Another
 * Init cleans up the old session and starts a new one, and deactivating the object cleans up the
 * current one. No values are cached here, so each read shows the session's state at that moment.
 */
using Modules.Audio.Player;

namespace Modules.Content.Music;

/// <summary>An audio session that ends when its object is deactivated. It doesn't affect other sessions.</summary>
public sealed class AudioSessionBehavior : Behaviour, ITransportControl
{
    /// <summary>
    /// Null until the first Init. DisableStep leaves it set, so later calls still reach the
    /// cleaned-up session until Init replaces it.
    /// </summary>
    private AudioSession? _session;

    /// <summary>
    /// The callbacks are stored in the session, not here. They can be assigned only after Init, and
    /// another Init doesn't carry them over to the new session. Even reading one throws before
    /// Init, and so does +=, which reads first.
    /// </summary>
    public Action<float>? OnBeginCounting
    {
        get => Session.OnBeginCounting;
        set => Session.OnBeginCounting = value;
    }

    public Action<float>? OnUpdateCounting
    {
        get => Session.OnUpdateCounting;
        set => Session.OnUpdateCounting = value;
    }

    public Action<float>? OnEndCounting
    {
        get => Session.OnEndCounting;
        set => Session.OnEndCounting = value;
    }

    public Action? OnWillBeginTransport
    {
        get => Session.OnWillBeginTransport;
        set => Session.OnWillBeginTransport = value;
    }

    public Action? OnCancelBeginTransport
    {
        get => Session.OnCancelBeginTransport;
        set => Session.OnCancelBeginTransport = value;
    }

    public Action? OnDidBeginTransport
    {
        get => Session.OnDidBeginTransport;
        set => Session.OnDidBeginTransport = value;
    }

    public Action? OnWillEndTransport
    {
        get => Session.OnWillEndTransport;
        set => Session.OnWillEndTransport = value;
    }

    public Action? OnCancelEndTransport
    {
        get => Session.OnCancelEndTransport;
        set => Session.OnCancelEndTransport = value;
    }

    public Action? OnDidEndTransport
    {
        get => Session.OnDidEndTransport;
        set => Session.OnDidEndTransport = value;
    }

    public Action<float>? OnBeginPosition
    {
        get => Session.OnBeginPosition;
        set => Session.OnBeginPosition = value;
    }

    public Action<float>? OnUpdatePosition
    {
        get => Session.OnUpdatePosition;
        set => Session.OnUpdatePosition = value;
    }

    public Action<float>? OnEndPosition
    {
        get => Session.OnEndPosition;
        set => Session.OnEndPosition = value;
    }

    public Action<float>? OnBeginTempo
    {
        get => Session.OnBeginTempo;
        set => Session.OnBeginTempo = value;
    }

    public Action<float>? OnUpdateTempo
    {
        get => Session.OnUpdateTempo;
        set => Session.OnUpdateTempo = value;
    }

    public Action<float>? OnEndTempo
    {
        get => Session.OnEndTempo;
        set => Session.OnEndTempo = value;
    }

    public Action<int>? OnChangeVersion
    {
        get => Session.OnChangeVersion;
        set => Session.OnChangeVersion = value;
    }

    public bool Transporting { get => Session.Transporting; set => Session.Transporting = value; }

    public bool Counting { get => Session.Counting; set => Session.Counting = value; }

    /// <summary>
    /// Has no setter: a new position goes through BeginPositionChange, UpdatePositionChange and
    /// EndPositionChange, and the tempo has three such methods too.
    /// </summary>
    public float Position => Session.Position;

    public float Duration => Session.Duration;

    public float Tempo => Session.Tempo;

    public float Volume { get => Session.Volume; set => Session.Volume = value; }

    public int Version => Session.Version;

    public bool IsLoading => Session.IsLoading;

    /// <summary>
    /// Gives the forwarding members one common check, so that a call before Init fails with a clear
    /// message instead of a null reference.
    /// </summary>
    private AudioSession Session => _session ?? throw new InvalidOperationException("The session has no song yet.");

    /// <summary>Loads the recording whose speed is nearest to the song's.</summary>
    public Promise Init(
        ISongMusicAttributes songMusicAttributes, ISongStreamingOptions songStreamingOptions,
        SongStructure songStructure, IAudioPlayer audioPlayer, SongStreamVersion currentStreamType)
    {
        // Has to happen before the assignment below, which drops the reference to the old session.
        _session?.Cleanup();
        _session = new(
            songMusicAttributes, songStreamingOptions, songStructure, audioPlayer, currentStreamType,
            shouldCount: false, endsOthers: false);
        // The session's own promise is returned, so the caller can wait for loading. Loading is
        // requested before the caller can attach callbacks to the new session.
        return _session.LoadStream(_session.CurrentStream, new());
    }

    public void BeginPositionChange() => Session.BeginPositionChange();

    public void UpdatePositionChange(float position) => Session.UpdatePositionChange(position);

    public void EndPositionChange() => Session.EndPositionChange();

    public void BeginTempoChange() => Session.BeginTempoChange();

    public void UpdateTempoChange(float tempo) => Session.UpdateTempoChange(tempo);

    public void EndTempoChange() => Session.EndTempoChange();

    public void ChangeVersion(SongStreamVersion version) => Session.ChangeVersion(version);

    /// <summary>
    /// Uses the field rather than the property, because the object can be deactivated before Init,
    /// when the property would throw.
    /// </summary>
    protected override void DisableStep() => _session?.Cleanup();
}
