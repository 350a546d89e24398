using Modules.Content.Music;

namespace Tirro.PlayAlong;

/// Which recording of a song plays: with its band, without a voice, or only its clicks. Where a song lacks the one that
/// the learner wants, it plays another, and the wish stays.
internal sealed class SongVersions(SongMovement movement, Action<SongStreamVersion> wanted)
{
    private readonly MultiToggleGroup _switch = VersionSwitch.Build(wanted);
    private IReadOnlyList<ISongStream> _streams = [];

    public event Action<SongStreamVersion>? Changed;

    public SceneObject Object => _switch.Object;

    /// Of a song that has just been opened.
    public void Show(ISongStreamingOptions options, SongStreamVersion wish)
    {
        _streams = options.Streams;
        var version = Has(wish) ? wish : _streams[0].SongStreamVersion;
        _switch.Init(_streams, version);
        movement.Tempo.InitTempoLevels(_streams, version, movement.NormalizedTempo);
    }

    public void Choose(SongStreamVersion version)
    {
        if (!Has(version))
            return;
        movement.Transport?.ChangeVersion(version);
        movement.Tempo.InitTempoLevels(_streams, version, movement.NormalizedTempo);
        Changed?.Invoke(version);
    }

    private bool Has(SongStreamVersion version) => _streams.Any(stream => stream.SongStreamVersion == version);
}
