using Modules.Content.Music;

namespace Tirro.PlayAlong;

/// <summary>Chooses which version of a song's sound plays, such as the whole band, the band without the tune, or only
/// clicks. If the song lacks the selected version, another one plays, and the selection stays saved.</summary>
internal sealed class SongVersions
{
    private readonly SongTransport _transport;
    private readonly MultiToggleGroup _switch;
    private IReadOnlyList<ISongStream> _streams = [];

    public SongVersions(SongTransport transport, Action<SongStreamVersion> onChosen)
    {
        _transport = transport;
        _switch = VersionSwitch.Build(onChosen);
        Object.Active = false;
    }

    public event Action<SongStreamVersion>? Changed;

    /// <summary>The switch, hidden until a song is open.</summary>
    public SceneObject Object => _switch.Object;

    /// <summary>Shows the versions of a song that was just opened.</summary>
    public void Show(ISongStreamingOptions options, SongStreamVersion preferred)
    {
        _streams = options.Streams;
        Object.Active = true;
        var version = Has(preferred) ? preferred : _streams[0].SongStreamVersion;
        _switch.Init(_streams, version);
        _transport.Tempo.InitTempoLevels(_streams, version, _transport.NormalizedTempo);
    }

    /// <summary>Plays another version, with the tempos in which it was recorded. It does nothing if the song lacks the
    /// version.</summary>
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
