/*
 * Controls playback of a song's current stream and reports changes through callbacks. Transporting
 * starts and pauses the player, while Counting runs a count-in that turns Transporting on when it
 * completes. Positions are measures from the clock's start, converted to player seconds with the
 * stream's margin and speed. Position and tempo changes run as begin, update, end: updates only
 * store and announce the selected value, and the end call acts on it, so callers must keep that
 * order.
 */
namespace Modules.Content.Music;

public sealed partial class AudioSession
{
    private readonly BarClock _clock;

    public Action<float>? OnBeginCounting { get; set; }

    public Action<float>? OnUpdateCounting { get; set; }

    public Action<float>? OnEndCounting { get; set; }

    public Action? OnWillBeginTransport { get; set; }

    public Action? OnCancelBeginTransport { get; set; }

    public Action? OnDidBeginTransport { get; set; }

    public Action? OnWillEndTransport { get; set; }

    public Action? OnCancelEndTransport { get; set; }

    public Action? OnDidEndTransport { get; set; }

    public Action<float>? OnBeginPosition { get; set; }

    public Action<float>? OnUpdatePosition { get; set; }

    public Action<float>? OnEndPosition { get; set; }

    public Action<float>? OnBeginTempo { get; set; }

    public Action<float>? OnUpdateTempo { get; set; }

    public Action<float>? OnEndTempo { get; set; }

    public Action<int>? OnChangeVersion { get; set; }

    public bool Transporting
    {
        get => _isTransporting;
        set
        {
            if (_isCleanedUp)
                return;
            // Setting the same value again raises no events, but a repeated false still pauses the
            // player.
            if (value == _isTransporting)
            {
                if (!value)
                    _player.Pause();
                return;
            }

            // Set before the first event, so handlers already read the new value. While a stream
            // loads, this flag is all that changes besides the events.
            _isTransporting = value;
            (value ? OnWillBeginTransport : OnWillEndTransport)?.Invoke();
            if (!value)
                _player.Pause();
            else if (_isRecordingMissing)
                ChangeTo(CurrentStream);
            else if (!_isLoading)
                _player.Play();
            (value ? OnDidBeginTransport : OnDidEndTransport)?.Invoke();
        }
    }

    public bool Counting
    {
        get => _countIn.IsActive;
        set
        {
            if (_isCleanedUp || value == Counting)
                return;
            if (value)
                StartCountingIn();
            else
                _countIn.Cancel();
        }
    }

    public float Position
    {
        get
        {
            // The player has no usable time yet, so this returns the position that
            // EndPositionChange stored.
            if (_isLoading || _isRecordingMissing)
                return _positionWhileLoading;
            var second = (_player.CurrentTime - CurrentStream.Margin) * CurrentStream.Speed;
            return Math.Max(0, _clock.SecondsToMeasures(second) - _clock.Start);
        }
    }

    /// <summary>
    /// In measures, like Position: a clock from 2 to 34 gives 32.
    /// </summary>
    public float Duration => _clock.End - _clock.Start;

    public float Tempo => CurrentStream.Tempo;

    public float Volume
    {
        get => _player.Volume;
        set => _player.Volume = value;
    }

    public int Version => (int)CurrentStream.SongStreamVersion;

    public bool IsLoading => _isLoading || _player.State == Audio.Player.StateValue.Loading;

    public void BeginPositionChange()
    {
        _selectedPosition = Position;
        OnBeginPosition?.Invoke(_selectedPosition);
    }

    public void UpdatePositionChange(float position)
    {
        _selectedPosition = position;
        OnUpdatePosition?.Invoke(position);
    }

    public void EndPositionChange()
    {
        // During a count-in or after cleanup the selected position is dropped, yet the end event
        // below is still raised.
        if (!_isCleanedUp && !Counting)
        {
            if (_isLoading || _isRecordingMissing)
                _positionWhileLoading = _selectedPosition;
            else
                _player.SeekTime(PositionToAudioPlayerSeconds(_selectedPosition));
        }

        // After the seek, since handlers read the new position.
        OnEndPosition?.Invoke(_selectedPosition);
    }

    public void BeginTempoChange()
    {
        _selectedTempo = (int)Tempo;
        OnBeginTempo?.Invoke(Tempo);
    }

    public void UpdateTempoChange(float tempo)
    {
        // Compares whole beats: after 90, a value of 90.9 is ignored, while 91.2 is announced as
        // 91.
        if ((int)tempo == _selectedTempo)
            return;
        _selectedTempo = (int)tempo;
        OnUpdateTempo?.Invoke(_selectedTempo);
    }

    public void EndTempoChange()
    {
        OnEndTempo?.Invoke(_selectedTempo);
        RefreshStream();
    }

    public void ChangeVersion(SongStreamVersion version)
    {
        _streamType = version;
        _selectedTempo = (int)Tempo;
        RefreshStream();
    }

    /// <summary>
    /// Inverse of the calculation in Position. With speed 0.5 and margin 0.5, second 5 of the song
    /// is at 5 / 0.5 + 0.5 = 10.5 in the player, and (10.5 - 0.5) * 0.5 gives 5 again.
    /// </summary>
    private float PositionToAudioPlayerSeconds(float position) =>
        _clock.MeasuresToSeconds(_clock.Start + position) / CurrentStream.Speed + CurrentStream.Margin;

    private void StartCountingIn()
    {
        // The callbacks are set before the count-in is prepared or started, so that it can't reach
        // a beat without them.
        _countIn.OnUpdatePosition = position => OnUpdateCounting?.Invoke(position);
        _countIn.OnPlayBeatSound = beat =>
        {
            // The first click has to be scheduled after the recording, which starts in the same frame. The metronome
            // has its own clock.
            if (beat == 1 && _streamType != SongStreamVersion.Metronome)
                _player.CountInSound?.PlayAfterOthers(_countIn.SecondsUntil(beat));
            else
                _player.CountInSound?.PlayIn(_countIn.SecondsUntil(beat));
        };
        _countIn.OnPlayBeatSecondarySound =
            beat => _player.CountInSoundSecondary?.PlayIn(_countIn.SecondsUntil(beat));
        _countIn.OnComplete = () =>
        {
            // Playback is switched on before the counting ends, so handlers of OnEndCounting find
            // Transporting true.
            Transporting = true;
            EndCounting();
        };
        _countIn.OnCanceled = EndCounting;
        if (_isLoading || _isRecordingMissing)
            _countIn.Prepare();
        else
            _countIn.Start(_player);
        if (_isRecordingMissing)
            ChangeTo(CurrentStream);
        OnBeginCounting?.Invoke(_countIn.Position);
    }

    private void EndCounting()
    {
        // Reported before the cleanup, while the count-in still has its final position.
        OnEndCounting?.Invoke(_countIn.Position);
        CleanupCountingIn();
    }

    private void CleanupCountingIn()
    {
        // Cleared before Cleanup, so that nothing it does can call back into this session.
        _countIn.OnUpdatePosition = null;
        _countIn.OnPlayBeatSound = _countIn.OnPlayBeatSecondarySound = null;
        _countIn.OnComplete = _countIn.OnCanceled = null;
        _countIn.Cleanup();
    }
}
