using System.Web;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("chord_collection")]
internal sealed partial record ChordCollectionItem() : CardItem
{
    /// <summary>The names of the chords.</summary>
    public IReadOnlyList<string> Content { get; init; } = [];
}

/// <summary>A card with a few chords, and the number of songs that need no others.</summary>
public sealed class ChordCollectionRenderer : ContentItemRenderer
{
    public const float Width = 172;

    private const int MaxChords = 4;

    private readonly TextLabel _count = Parts.Label("", "Caption 1");
    private IReadOnlyList<string> _chords = [];

    private ChordCollectionRenderer() { }

    public static SceneObject Build()
    {
        ChordCollectionRenderer card = new();
        return CardBackground.Build("Chords card", Anchored.TopLeft(0, 0, Width, 72), 16, card, card.Select)
            .With(new SceneObject("Count") { Anchored.Inside(14, 42, 14, 8), card._count });
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        _chords = new ChordCollectionItem(json).Content;
        Body.ReplaceChildren(ChordTagRenderer.Render(Anchored.Inside(14, 14, 14, 38), _chords, MaxChords));
        ShowCount(_chords).LogErrors();
    }

    /// <summary>Counts the songs that need no other chords than these. It runs on another thread, since the catalogue
    /// may be long.</summary>
    internal static async Task<int> CountSongsForChords(IReadOnlyCollection<string> chords)
    {
        var content = await ServiceManager.DependOn<IMusicContentService>(typeof(ChordCollectionRenderer));
        var hidden = CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs.ToHashSet();
        return await Task.Run(() => (content.SongCatalog?.Songs ?? []).Count(song =>
            !hidden.Contains(song.Id) &&
            content.MusicAttributesForSong(song).Chords.TrueForAll(chords.Contains))).PromiseOnMainThread();
    }

    /// <summary>Returns the URL of the search for songs that need no other chords than these.</summary>
    internal static string LinkToSongsWith(IEnumerable<string> chords) =>
        $"play/?m=minimized&{string.Join('&', chords.Select(static chord => "chord=" + HttpUtility.UrlEncode(chord)))}"
        + "&isChordExclusive=true";

    private async Task ShowCount(IReadOnlyList<string> chords)
    {
        var count = await CountSongsForChords(chords);
        if (Exists && chords == _chords)
            _count.Text = PlaylistCardRenderer.FormatSongCount(count);
    }

    private void Select() => RouterSingleton.PushUrl(LinkToSongsWith(_chords));
}
