using Modules.Content.Music;

namespace Tirro.PlayAlong;

/// <summary>Which recording of a song plays: with its band, without a voice, or only its clicks. Where a song lacks the
/// one that the learner wants, it plays another, and the wish stays.</summary>
internal sealed class SongVersions
{
    private readonly SongTransport _transport;
    private readonly MultiToggleGroup _switch;
    private IReadOnlyList<ISongStream> _streams = [];

    public SongVersions(SongTransport movement, Action<SongStreamVersion> wanted)
    {
        _transport = movement;
        _switch = VersionSwitch.Build(wanted);
        Object.Active = false;
    }

    public event Action<SongStreamVersion>? Changed;

    /// <summary>Out of sight until a song is there to choose for.</summary>
    public SceneObject Object => _switch.Object;

    /// <summary>Of a song that has just been opened.</summary>
    public void Show(ISongStreamingOptions options, SongStreamVersion wish)
    {
        _streams = options.Streams;
        Object.Active = true;
        var version = Has(wish) ? wish : _streams[0].SongStreamVersion;
        _switch.Init(_streams, version);
        _transport.Tempo.InitTempoLevels(_streams, version, _transport.NormalizedTempo);
    }

    public void ChangeStreamVersion(SongStreamVersion version)
    {
        if (!Has(version))
            return;
        _transport.Transport?.ChangeVersion(version);
        _transport.Tempo.InitTempoLevels(_streams, version, _transport.NormalizedTempo);
        Changed?.Invoke(version);
    }

    private bool Has(SongStreamVersion version) => _streams.Any(stream => stream.SongStreamVersion == version);
}
