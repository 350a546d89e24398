/*
 * Opens a packaged song through the engine and hands a test its transport, with helpers that move
 * and retime it. Open comes first: it serves the files, begins the content service and the engine,
 * and fills Structure, Metre and OpenAgain, which hold placeholders until then. OpenAgain keeps
 * the loaded service and song, so a further transport, even of another version or structure, needs
 * no second loading.
 */
using Modules.Audio.Player;
using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;
using Orvo.Music.Strum;
using Orvo.Remoting;
using Ostra.Cloud.MusicContent.Configuration;

namespace Support;

/// <summary>Tests the player with songs of the application.</summary>
public abstract class SongTest : ContentTest
{
    protected MusicEngine Engine { get; } = new();

    protected PromiseToken Token { get; } = new();

    protected SongStructure Structure { get; private set; } = new([], [], 0, 0);

    /// <summary>Opens the same song again, from its beginning.</summary>
    protected Func<SongStreamVersion, SongStructure, ITransportControl> OpenAgain { get; private set; } =
        static (_, _) => throw new InvalidOperationException("No song is open.");

    protected TimeSignature Metre { get; private set; } = new(4, 4, 0);

    protected ITransportControl Open(SongStreamVersion version, string id = "101")
    {
        // Only the JSON files directly in songs and the files directly in the folder of this song
        // are served, so an id without a folder throws here.
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "songs"), "*.json")
            .Concat(Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "songs", id))))
        {
            // The path becomes part of an address, so songs\101\a has to turn into songs/101/a.
            ServePackaged(Path.GetRelativePath(Folders.Packaged, file).Replace('\\', '/'));
        }

        Host.Stage.OpenWebMedia = static async address => await NetworkResource.StreamBytes(address);
        UrlPrefixAssetProvider songs = new(ContentAddress + "songs/");
        MusicContentFromAssetProvider provider = new(
            new MusicContentPlugin { SongsGeneratedAssets = songs, CatalogAssets = songs });
        Wait(provider.Begin());
        StrummingPatternPool strumming = new();
        strumming.Begin(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "strumming.json")));
        var begin = new MusicContentService().Begin(provider, strumming, "DE");
        // The host keeps running while the service begins, and Result is read only once that has
        // completed.
        Host.WaitUntil(() => begin.IsCompleted);
        var (service, song) = (begin.Result, begin.Result.SongForId(id));
        Structure = Wait(service.GetSongStructure(song));
        Wait(Engine.Begin(SongPlayerFactory.Build));
        Metre = service.MusicAttributesForSong(song).TimeSignature;
        OpenAgain = (wanted, structure) =>
        {
            var transport = Engine.MusicForContent(
                service.MusicAttributesForSong(song), service.StreamingOptionsForSong(song), structure, wanted, Token,
                true);
            // The engine returns a promise, and frames must run until it is no longer pending
            // before Value is read.
            Host.StepUntil(() => !transport.IsPending);
            return transport.Value;
        };
        return OpenAgain(version, Structure);
    }

    protected static void MoveTo(ITransportControl transport, float position)
    {
        transport.BeginPositionChange();
        transport.UpdatePositionChange(position);
        transport.EndPositionChange();
    }

    protected static void ChangeTempo(ITransportControl transport, float tempo)
    {
        transport.BeginTempoChange();
        transport.UpdateTempoChange(tempo);
        transport.EndTempoChange();
    }
}
