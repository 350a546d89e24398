using Modules.Content.Music;
using Modules.Init;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Songs that a page lists, with what it says differently about them.</summary>
/// <param name="Number">The position of a lesson among others.</param>
/// <param name="LessonNumber">The number of the lesson in its module, which is the collection.</param>
[GenerateJson("songs_by_id")]
internal sealed partial record SongsByIdItem(
    SongIds? Content = null, string? Title = null, string? Subtitle = null, string? Link = null, string? Image = null,
    bool ContentMissing = false, string? Collection = null, int? Number = null, string LessonNumber = "",
    string? ModuleNumber = null, string? TrainingMode = null, string? TrainingText = null, string? ChordAlt = null,
    [JsonName("hidenav")] string? HidesNavigation = null) : CardItem;

[GenerateJson]
internal sealed partial record SongIds()
{
    public IReadOnlyList<string> Id { get; init; } = [];
}

/// <summary>Shows the cards of songs that a JSON page lists by their ids. The links of the cards get further parameters
/// from the page, such as the lesson.</summary>
public sealed class SongCardFromId : ContentItemRenderer
{
    private const float Gap = 10;

    private SongCardFromId() { }

    public static SceneObject Build() => new("Songs")
    {
        UI.Anchored.Top(0), new Group(), new SongCardFromId(), new SizeToContent { Vertical = Fit.Preferred },
        new VerticalGroup { Spacing = Gap, ForceExpand = (true, false) },
    };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        SongsByIdItem item = new(json);
        if (item.Content is null)
        {
            Log.Error("No content provided for SongCardFromId");
            return;
        }

        if (item.Height <= 0)
            Log.Warning("Height not specified, using default value");
        ServiceManager.DependOn<IMusicContentService>(typeof(SongCardFromId)).Then(content =>
        {
            if (!Exists)
                return;
            Object.ReplaceChildren();
            foreach (var card in CreateCards(content, item))
                AddSongCard(card, item.Height, context);
        });
    }

    /// <summary>Creates the cards, without songs that aren't offered.</summary>
    internal static IEnumerable<JsonNode> CreateCards(IMusicContentService content, SongsByIdItem item)
    {
        foreach (var id in item.Content?.Id ?? [])
        {
            if (content.CreateSongCard(id, false) is not { } card)
                continue;
            SongItem song = new(card);
            yield return (song with
            {
                Title = item.Title ?? song.Title,
                Subtitle = item.Subtitle ?? song.Subtitle,
                Link = CreateLink(song, item),
                Image = item.Image,
                ContentMissing = item.ContentMissing,
                Collection = item.Collection,
                Number = item.Number ?? 0,
            }).ToJson();
        }
    }

    private static string CreateLink(SongItem song, SongsByIdItem item)
    {
        var link = Url.Parse("") with { Path = item.Link ?? song.Link };
        link.AddQueryParameter("id", song.Id);
        link.AddQueryParameter("artist", song.Subtitle);
        link.AddQueryParameter("song", song.Title);
        AddIfSet("module_number", item.ModuleNumber);
        AddIfSet("training_mode", item.TrainingMode);
        AddIfSet("training_text", item.TrainingText);
        AddIfSet("chord_alt", item.ChordAlt);
        AddIfSet("hidenav", item.HidesNavigation);
        // Items with a number are lessons.
        if (item is { Collection: { } collection, Number: not null })
        {
            link.AddQueryParameter("collection", collection);
            link.AddQueryParameter("lesson_number", item.LessonNumber);
        }

        return link.ToString();

        void AddIfSet(string name, string? value)
        {
            if (value is not null)
                link.AddQueryParameter(name, value);
        }
    }

    /// <summary>Adds the card of a song. A height of 0 means the usual one.</summary>
    private void AddSongCard(JsonNode song, float height, IContentRenderingContext context)
    {
        var card = SongCardRenderer.Build();
        card.Add(new LayoutElement { Preferred = new(-1, height > 0 ? height : SongCardRenderer.Height) });
        Object.Add(card);
        card.Get<SongCardRenderer>()?.Render(song, context);
    }
}
