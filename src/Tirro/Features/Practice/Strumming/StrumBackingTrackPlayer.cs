using Modules.Audio;
using Modules.Audio.Strumming;

namespace Tirro.Practice;

/// <summary>A drum track, with the ids of the strumming patterns that it fits. Its tempo is in beats a
/// minute.</summary>
public sealed record StrumBackingTrack(
    string BackingTrackId, IReadOnlyList<string> StrumIds, int DefaultTempo, string BackingTrackClip)
{
    public static IReadOnlyList<StrumBackingTrack> ReadAll() =>
    [
        .. JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "loops", "backing-tracks.json")))
            .Items.Select(static track => new StrumBackingTrack(
                track["backingTrackId"].AsText, [.. track["strumIds"].Items.Select(static id => id.AsText)],
                track["defaultTempo"].AsInt, track["backingTrackClip"].AsText)),
    ];
}

/// <summary>Plays the drums that fit a strumming pattern, in its tempo and on its beat.</summary>
public sealed class StrumBackingTrackPlayer : Behaviour
{
    /// <summary>The seconds before the first beat of a track.</summary>
    private const double FirstBeatSeconds = 0.05;

    private StrumBackingTrack? _currentBackingTrack;
    private bool _isAudible;

    public required SoundSource AudioSource { get; init; }

    public IReadOnlyList<StrumBackingTrack> BackingTracks { get; init; } = StrumBackingTrack.ReadAll();

    /// <summary>Raised when the track has loaded, possibly while the pattern plays.</summary>
    public SceneEvent Loaded { get; } = [];

    private double SecondsPerBeat => 60.0 / (_currentBackingTrack?.DefaultTempo ?? 60);

    /// <summary>Chooses the last track that fits a pattern. If there is none, the current one stays.</summary>
    public void SetBackingTrack(string strumId)
    {
        if (BackingTracks.LastOrDefault(track => track.StrumIds.Contains(strumId)) is not { } found
            || found == _currentBackingTrack)
        {
            return;
        }

        _currentBackingTrack = found;
        AudioSource.Clip = null;
        if (_isAudible)
            Load(found).LogErrors();
    }

    /// <summary>Sets the volume. The track is only loaded when it becomes audible, since it is large and most learners
    /// never use it.</summary>
    public void SetVolume(float volume)
    {
        AudioSource.Volume = volume;
        if (_isAudible || volume == 0)
            return;
        _isAudible = true;
        if (_currentBackingTrack is { } track)
            Load(track).LogErrors();
    }

    /// <summary>Plays the track from the beginning, in a tempo in beats a minute.</summary>
    public void Play(float tempo)
    {
        SetTempo(tempo);
        AudioSource.Time = FirstBeatSeconds;
        AudioSource.Play();
    }

    /// <summary>Changes the tempo, and moves the track to the beat of the pattern.</summary>
    /// <param name="tempo">In beats a minute.</param>
    /// <param name="beat">The current beat of the pattern.</param>
    /// <param name="duration">The length of the pattern, in beats.</param>
    public void SyncTo(float tempo, double beat, int duration)
    {
        if (AudioSource.Clip is not { } clip)
            return;
        var played = AudioSource.IsPlaying ? (AudioSource.Time - FirstBeatSeconds) / SecondsPerBeat : beat;
        // The track is longer than the pattern. This is how many times the pattern has been played since its start.
        var rounds = Math.Round((played - beat) / duration);
        AudioSource.Stop();
        SetTempo(tempo);
        var trackTime = FirstBeatSeconds + (rounds * duration + beat) * SecondsPerBeat
            + Strumminator.LeadSeconds * AudioSource.Pitch;
        AudioSource.Time = (trackTime + clip.Duration) % clip.Duration;
        AudioSource.PlayIn(Strumminator.LeadSeconds);
    }

    public void Stop() => AudioSource.Stop();

    /// <summary>Sets the speed relative to the recording. The pitch changes with it.</summary>
    public void SetAudioClipSpeed(float multiplier) => AudioSource.Pitch = multiplier;

    private void SetTempo(float tempo) =>
        SetAudioClipSpeed(tempo / (_currentBackingTrack?.DefaultTempo ?? tempo));

    private async Task Load(StrumBackingTrack track)
    {
        var clip = await PackagedSounds.ReadLoopAsync(track.BackingTrackClip);
        if (!Exists || track != _currentBackingTrack)
            return;
        AudioSource.Clip = clip;
        Loaded.Raise();
    }
}
