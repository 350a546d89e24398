using Modules.Content.Music;
using Orvo.Music.Instrument;
using Orvo.UI;

namespace Tirro.PlayAlong;

/// What happens when another song, another recording or another chord begins.
internal sealed partial class TirrookeViewContent
{
    /// In frets, from the open strings on.
    private const int ReachOfHand = 7;

    /// Chosen where a song has it; the learner's wish stays as it is.
    public void HandleVocalButtonEvent(SongStreamVersion version) =>
        TirrookeData.Swap(data => data with { StreamVersioPreference = version });

    private void PreparePlayer(TirrookePlayerData song)
    {
        // The song before may have been played far enough to count.
        CompleteSong();
        _address = song.Address;
        if (song is not { Content: { } content, StreamingOptions: { } streams, Fingering: { } fingering })
        {
            Content = null;
            return;
        }

        (SongPosition, _normalizedTempo, _streamingOptions) = (0, WholeTempo, streams);
        Chords.Fingering = fingering;
        PrepareTracker(fingering);
        SetContent(content);
        _scheduler.Content = content;
        BeginTracking(content.SongId);
        RewindToStart();
        Explain();
        ShowPlaylist(song);
    }

    private void SetContent(IKaraokeContent content)
    {
        Content = content;
        content.Transport.OnDidBeginTransport = OnTransportStarted;
        content.Transport.OnDidEndTransport = OnTransportStopped;
        (content.Transport as AudioSession)?.OnRecordingMissing = TellMissingRecording;
        SongProgress.Content = content;
        var version = VersionFor(Data.StreamVersioPreference);
        SongTypeToggle.Init(_streamingOptions?.Streams ?? [], version);
        Tempo.InitTempoLevels(_streamingOptions?.Streams ?? [], version, _normalizedTempo);
        Rows.Content = content;
    }

    public void BeginTracking(string songId)
    {
        SceneData.OnResetChordData.Raise(songId);
        KaraokeChordTracker.Begin(songId);
        Chords.Forget();
    }

    /// Only notes that the instrument has in its first frets are listened for.
    private void PrepareTracker(IStringInstrumentDefinition fingering)
    {
        var strings = Enumerable.Range(0, fingering.StringCount).Select(s => fingering.PitchForFretOnString(s, 0));
        KaraokeChordTracker.LowNoteLimit = strings.Min();
        KaraokeChordTracker.HighNoteLimit = strings.Max() + ReachOfHand;
        KaraokeChordTracker.SetInstrumentDefinition(fingering);
        Microphone.RequestMicPermission();
    }

    private SongStreamVersion VersionFor(SongStreamVersion wanted)
    {
        var streams = _streamingOptions?.Streams ?? [];
        return streams.Any(stream => stream.SongStreamVersion == wanted) ? wanted
            : streams.Count > 0 ? streams[0].SongStreamVersion
            : throw new InvalidOperationException($"No streams available for song {Content?.SongId}");
    }

    private void ChangeStreamVersion(SongStreamVersion version)
    {
        if (_streamingOptions?.Streams.Any(stream => stream.SongStreamVersion == version) != true)
            return;
        TransportControl?.ChangeVersion(version);
        Tempo.InitTempoLevels(_streamingOptions.Streams, version, _normalizedTempo);
        OnVersionChanged?.Invoke(version);
    }

    private void TellMissingRecording()
    {
        SetPauseState();
        ToastManager.Show(
            "This speed can't be loaded right now. Play tries again.", Looks.Icon("info"), Looks.Colour("accent1"),
            duration: 4);
    }

    /// Chords that are passed over on the way to another place were never to be played, and what nobody listens to
    /// can't be judged.
    private void EnterChord(IKaraokeContentChord chord)
    {
        if (chord.Id is null || _isMoving)
            return;
        KaraokeChordTracker.SetTargetChord(Microphone.IsHearing ? chord.Id : null);
        Chords.Pulse();
    }
}
