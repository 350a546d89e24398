using Modules.Content.Music;
using Modules.Init;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>Shows the cards of songs that a JSON page lists by their ids. The links of the cards get further parameters
/// from the page, such as the lesson.</summary>
public sealed class SongCardFromId : ContentItemRenderer
{
    private const float Gap = 10;

    /// <summary>The parameters that are copied from the page's item to the links.</summary>
    private static readonly string[] CopiedParameters =
        ["module_number", "training_mode", "training_text", "chord_alt", "hidenav"];

    private SongCardFromId() { }

    public static SceneObject Build() => new("Songs")
    {
        UI.Anchored.Top(0), new Group(), new SongCardFromId(), new SizeToContent { Vertical = Fit.Preferred },
        new VerticalGroup { Spacing = Gap, ForceExpand = (true, false) },
    };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        if (!item.Has("content"))
        {
            Log.Error("No content provided for SongCardFromId");
            return;
        }

        if (!item.Has("height"))
            Log.Warning("Height not specified, using default value");
        ServiceManager.DependOn<IMusicContentService>(typeof(SongCardFromId)).Then(content =>
        {
            if (!Exists)
                return;
            Object.ReplaceChildren();
            foreach (var card in CreateCards(content, item))
                AddSongCard(card, item["height"].AsFloat, context);
        });
    }

    /// <summary>Creates the cards, without songs that aren't offered.</summary>
    internal static IEnumerable<JsonNode> CreateCards(IMusicContentService content, JsonNode item)
    {
        foreach (var id in item["content"]["id"].Items.Select(static id => id.AsText))
        {
            if (content.CreateSongCard(id, false) is not { } card)
                continue;
            card["link"] = CreateLink(id, card, item);
            card["number"] = item["number"].AsInt;
            foreach (var key in new[] { "image", "title", "subtitle", "content_missing", "collection" })
            {
                if (item.Has(key))
                    card[key] = item[key];
            }

            yield return card;
        }
    }

    private static string CreateLink(string id, JsonNode card, JsonNode item)
    {
        var link = Url.Parse("") with { Path = (item.Has("link") ? item : card)["link"].AsText };
        link.AddQueryParameter("id", id);
        link.AddQueryParameter("artist", card["subtitle"].AsText);
        link.AddQueryParameter("song", card["title"].AsText);
        foreach (var key in CopiedParameters)
        {
            if (item.Has(key))
                link.AddQueryParameter(key, item[key].AsText);
        }

        // Items with a number are lessons, whose number in the module is "lesson_number".
        if (item.Has("collection") && item.Has("number"))
        {
            link.AddQueryParameter("collection", item["collection"].AsText);
            link.AddQueryParameter("lesson_number", item["lesson_number"].AsText);
        }

        return link.ToString();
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
