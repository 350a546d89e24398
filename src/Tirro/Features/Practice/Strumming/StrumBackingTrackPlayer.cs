using Modules.Audio;
using Modules.Audio.Strumming;

namespace Tirro.Practice;

/// <summary>Drums that fit some of the patterns.</summary>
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

/// <summary>Plays the drums of a pattern, in its tempo and on its beat.</summary>
public sealed class StrumBackingTrackPlayer : Behaviour
{
    /// <summary>The first beat of a track.</summary>
    private const double FirstBeat = 0.05;

    private StrumBackingTrack? _currentBackingTrack;
    private bool _isHeard;

    public required SoundSource AudioSource { get; init; }

    public IReadOnlyList<StrumBackingTrack> BackingTracks { get; init; } = StrumBackingTrack.ReadAll();

    /// <summary>The pattern may be playing already.</summary>
    public SceneEvent Loaded { get; } = [];

    private double SecondsPerBeat => 60.0 / (_currentBackingTrack?.DefaultTempo ?? 60);

    /// <summary>The last one that fits. If none does, the one before stays.</summary>
    public void SetBackingTrack(string strumId)
    {
        if (BackingTracks.LastOrDefault(track => track.StrumIds.Contains(strumId)) is not { } found
            || found == _currentBackingTrack)
        {
            return;
        }

        _currentBackingTrack = found;
        AudioSource.Clip = null;
        if (_isHeard)
            Load(found).LogErrors();
    }

    /// <summary>A track is large, and most learners never turn it on: it is read once it would be heard.</summary>
    public void SetVolume(float volume)
    {
        AudioSource.Volume = volume;
        if (_isHeard || volume == 0)
            return;
        _isHeard = true;
        if (_currentBackingTrack is { } track)
            Load(track).LogErrors();
    }

    /// <summary>From the beginning, in this tempo.</summary>
    public void Play(float tempo)
    {
        SetTempo(tempo);
        AudioSource.Time = FirstBeat;
        AudioSource.Play();
    }

    /// <summary>In whatever tempo the pattern has now, on its present beat. It is so many beats long.</summary>
    public void SyncTo(float tempo, double beat, int duration)
    {
        if (AudioSource.Clip is not { } clip)
            return;
        var played = AudioSource.IsPlaying ? (AudioSource.Time - FirstBeat) / SecondsPerBeat : beat;
        var rounds = Math.Round((played - beat) / duration);
        AudioSource.Stop();
        SetTempo(tempo);
        var place = FirstBeat + (rounds * duration + beat) * SecondsPerBeat
            + Strumminator.LeadSeconds * AudioSource.Pitch;
        AudioSource.Time = (place + clip.Length) % clip.Length;
        AudioSource.PlayIn(Strumminator.LeadSeconds);
    }

    public void Stop() => AudioSource.Stop();

    /// <summary>Of the track's own speed. Its pitch goes along.</summary>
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
