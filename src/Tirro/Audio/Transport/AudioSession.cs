using Modules.Audio.Player;
using Orvo.Core.Extensions.Promise;

namespace Modules.Content.Music;

/// <summary>A song on the shared player. It plays the recording whose tempo is nearest to the selected one.</summary>
public sealed partial class AudioSession : ITransportControl
{
    /// <summary>How near to the end a song counts as over, in measures.</summary>
    private const float EndTolerance = 0.01f;

    private readonly IAudioPlayer _player;
    private readonly List<ISongStream> _streams;
    private readonly CountInGenerator _countIn;
    private readonly Routine _endWatch;
    private SongStreamVersion _streamType;

    /// <summary>Whether the song plays, or will as soon as it has loaded.</summary>
    private bool _isTransporting;
    private bool _isLoading;

    /// <summary>Whether the current recording couldn't be loaded.</summary>
    private bool _isRecordingMissing;
    private bool _isCleanedUp;

    /// <summary>The position that the learner selects with the slider.</summary>
    private float _selectedPosition;

    /// <summary>The position at which the song continues once its recording has loaded.</summary>
    private float _positionWhileLoading;

    /// <summary>The tempo that the learner has selected. The nearest recording may have another one.</summary>
    private int _selectedTempo;

    /// <summary>Incremented by every load, so that the results of earlier ones are ignored.</summary>
    private int _loadVersion;

    /// <summary>Creates the session without loading a recording.</summary>
    /// <param name="endsOthers">Whether the previous session ends.</param>
    public AudioSession(
        ISongMusicAttributes songMusicAttributes, ISongStreamingOptions songStreamingOptions,
        SongStructure songStructure, IAudioPlayer metronomeAudioPlayer, SongStreamVersion currentStreamType,
        bool shouldCount, bool endsOthers = true)
    {
        _player = metronomeAudioPlayer;
        _streams = [.. songStreamingOptions.Streams];
        _streamType = currentStreamType;
        ShouldCountIn = shouldCount;
        CurrentStream = FindClosestStreamBySpeed(1)
            ?? throw new InvalidOperationException($"The song has no recording of the kind {currentStreamType}.");
        _clock = new(songStructure);
        var clock = songStructure.Clock;
        var (countIn, start) = (songStructure.CountInBarIndex, songStructure.SongStartBarIndex);
        _countIn = new(songMusicAttributes.TimeSignature, clock, countIn, start, _clock.SecondsToMeasures, 0, 1);
        if (endsOthers)
            Stage.GetState<State>().Session?.Cleanup();
        (_player as IClockPlayer)?.InitClock(
            clock.Length - 1, songMusicAttributes.TimeSignature, songStructure, clock, countIn, start,
            _clock.MeasuresToSeconds, _clock.SecondsToMeasures, 0, 1);
        // Set after all that can fail, so that a damaged song leaves no session behind.
        if (endsOthers)
            Stage.GetState<State>().Session = this;
        _player.Init(OnPlayerState);
        _endWatch = CoroutineHost.StartCoroutine(StopAtEnd());
    }

    public ISongStream CurrentStream { get; private set; }

    /// <summary>Whether the page should count in before the song.</summary>
    public bool ShouldCountIn { get; }

    /// <summary>Called when another recording can't be loaded. The song stops, and playing it tries again.</summary>
    public Action? OnRecordingMissing { get; set; }

    /// <summary>Loads a recording and makes it the current one.</summary>
    public Promise LoadStream(ISongStream stream, PromiseToken token)
    {
        if (token.IsCanceled)
            return Promise.Rejected(AudioLoadException.ByCaller());
        _isLoading = true;
        _isRecordingMissing = false;
        var loadVersion = ++_loadVersion;
        PendingLoad<IAudioPlayer> load = new(token);
        CurrentStream = stream;
        _countIn.CurrentTimeMargin = stream.Margin;
        _countIn.CurrentTimeScale = stream.Speed;
        _countIn.HasOwnClock = stream.SongStreamVersion == SongStreamVersion.Metronome;
        _player.Cleanup();
        (_player as IClockPlayer)?.UpdateStream(stream.SongStreamVersion, stream.Margin, stream.Speed);
        var url = stream.Url.Replace("/master.m3u8", "/stream/256k/stream.m4a", StringComparison.Ordinal);
        _player.LoadSong(url, token).Then(player =>
        {
            // The metronome reports that it is ready, even if another recording was requested meanwhile.
            if (loadVersion != _loadVersion)
                return;
            _clock.InitClockArray(player.CurrentDuration * stream.Speed);
            _isLoading = false;
            load.Promise.TryResolve(player);
        }).Catch(error =>
        {
            if (loadVersion != _loadVersion)
                return;
            _isLoading = false;
            load.Promise.TryReject(error);
        });
        return load.Promise.Then(static _ => { });
    }

    /// <summary>Changes to the recording nearest to the selected tempo, at the same position.</summary>
    public void RefreshStream()
    {
        var stream = FindClosestStreamByTempo(_selectedTempo);
        if (!_isCleanedUp && stream is not null && stream != CurrentStream)
            ChangeTo(stream);
    }

    /// <summary>Ends the session, and releases the player for the next song.</summary>
    public void Cleanup()
    {
        if (_isCleanedUp)
            return;
        _isCleanedUp = true;
        _isTransporting = false;
        _loadVersion++;
        _endWatch.Stop();
        CleanupCountingIn();
        _player.Release(OnPlayerState);
        _player.Cleanup();
        // The session's handlers would otherwise keep the song's page in memory.
        if (Stage.GetState<State>().Session == this)
            Stage.GetState<State>().Session = null;
    }

    private void ChangeTo(ISongStream stream)
    {
        _positionWhileLoading = Position;
        // The count-in starts again when the recording has loaded.
        _countIn.Cleanup();
        LoadStream(stream, new()).Then(Resume).Catch(OnLoadFailed);
    }

    private void Resume()
    {
        if (Counting)
        {
            _countIn.Start(_player);
            return;
        }

        var loadVersion = _loadVersion;
        _player.SeekTimeAsync(PositionToAudioPlayerSeconds(_positionWhileLoading)).Then(() =>
        {
            // Another recording or song may have been loaded meanwhile.
            if (_isTransporting && loadVersion == _loadVersion)
                _player.Play();
        });
    }

    private void OnLoadFailed(Exception error)
    {
        Log.Warning($"[Transport] The recording {CurrentStream.Url} can't be loaded: {error.Message}");
        _isRecordingMissing = true;
        Counting = false;
        Transporting = false;
        OnRecordingMissing?.Invoke();
    }

    private ISongStream? FindClosestStreamBySpeed(float speed) => FindClosest(stream => Math.Abs(stream.Speed - speed));

    private ISongStream? FindClosestStreamByTempo(int tempo) => FindClosest(stream => Math.Abs(stream.Tempo - tempo));

    /// <summary>Finds the nearest recording. If two are equally near, it returns the later one.</summary>
    private ISongStream? FindClosest(Func<ISongStream, float> distance) => _streams
        .Where(stream => stream.SongStreamVersion == _streamType).Reverse().MinBy(distance);

    private void OnPlayerState(StateValue state)
    {
        if (state == StateValue.Finished)
            Transporting = false;
    }

    private IEnumerator<Wait> StopAtEnd()
    {
        while (true)
        {
            yield return Wait.Until(() => !_isLoading && Position >= Duration - EndTolerance);
            _player.Pause();
            Transporting = false;
        }
    }

    private sealed class State
    {
        public AudioSession? Session { get; set; }
    }
}
