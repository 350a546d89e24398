/*
 * Connects a newly opened song with the transport, the controls and the chord display, and
 * switches between its recordings. PreparePlayer runs for a song and goes through SetContent,
 * BeginTracking and the rewind in that order. _streamingOptions holds the streams of the prepared
 * song; the toggle, the tempo levels and the choice of version are all taken from it.
 */
using Modules.Content.Music;
using Orvo.UI;

namespace Tirro.PlayAlong;

/// What happens when another song, another recording or another chord begins.
internal sealed partial class TirrookeViewContent
{
    /// Chosen where a song has it; the learner's wish stays as it is.
    public void HandleVocalButtonEvent(SongStreamVersion version) =>
        TirrookeData.Swap(data => data with { StreamVersioPreference = version });

    private void PreparePlayer(TirrookePlayerData song)
    {
        // The song before may have been played far enough to count.
        Ending.CompleteSong();
        Routes.Show(song);
        Title.PlaceInPlaylist = song.PlaceInPlaylist;
        // All three are needed to play. If one is missing, the content of the song before is
        // dropped, and nothing below runs.
        if (song is not { Content: { } content, StreamingOptions: { } streams, Fingering: { } fingering })
        {
            Content = null;
            return;
        }

        // Must be set before SetContent, which chooses the version and fills the tempo levels from
        // it.
        _streamingOptions = streams;
        Movement.Reset();
        Chords.Prepare(fingering);
        SetContent(content);
        BeginTracking(content.SongId);
        Movement.RewindToStart();
        PlayAlongTutorial.Explain(Value.UkuleleTuning, TirrookeData, KaraokeTutorial);
    }

    private void SetContent(IKaraokeContent content)
    {
        Content = content;
        // Assigned rather than added, so preparing the same transport again leaves one handler.
        content.Transport.OnDidBeginTransport = OnTransportStarted;
        content.Transport.OnDidEndTransport = OnTransportStopped;
        (content.Transport as AudioSession)?.OnRecordingMissing = TellMissingRecording;
        Movement.Progress.Content = content;
        var version = VersionFor(Data.StreamVersioPreference);
        SongTypeToggle.Init(_streamingOptions?.Streams ?? [], version);
        Movement.Tempo.InitTempoLevels(_streamingOptions?.Streams ?? [], version, Movement.NormalizedTempo);
        Chords.Content = content;
    }

    /// <summary>
    /// PlayAgain calls this as well, so a second round of the same song starts its chords anew.
    /// </summary>
    public void BeginTracking(string songId)
    {
        SceneData.OnResetChordData.Raise(songId);
        Chords.Begin(songId);
    }

    /// <summary>
    /// Takes the wanted version if the song has it, otherwise its first stream. A song without
    /// streams throws, so it can't get past SetContent.
    /// </summary>
    private SongStreamVersion VersionFor(SongStreamVersion wanted)
    {
        var streams = _streamingOptions?.Streams ?? [];
        return streams.Any(stream => stream.SongStreamVersion == wanted) ? wanted
            : streams.Count > 0 ? streams[0].SongStreamVersion
            : throw new InvalidOperationException($"No streams available for song {Content?.SongId}");
    }

    private void ChangeStreamVersion(SongStreamVersion version)
    {
        // Comparing with true covers both a song without streaming options and one that lacks this
        // version; the present recording then stays.
        if (_streamingOptions?.Streams.Any(stream => stream.SongStreamVersion == version) != true)
            return;
        TransportControl?.ChangeVersion(version);
        // The levels depend on the version, so they are built again, with the learner's tempo
        // passed along.
        Movement.Tempo.InitTempoLevels(_streamingOptions.Streams, version, Movement.NormalizedTempo);
        OnVersionChanged?.Invoke(version);
    }

    /// <summary>
    /// Pauses first, so that the next press of play is a new attempt, as the message promises.
    /// </summary>
    private void TellMissingRecording()
    {
        SetPauseState();
        ToastManager.Show(
            "This speed can't be loaded right now. Play tries again.", Looks.Icon("info"), Looks.Colour("accent1"),
            duration: 4);
    }
}
