using System.Web;
using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <param name="Tag">The keyword of its songs. Without this and tags, it is the last word of the link's path.</param>
/// <param name="Wave">The number of the picture's wave pattern.</param>
/// <param name="Badge">If it is set, new songs get a badge.</param>
/// <param name="DisableShadow">Whether the card has no shadow; null if it stays as it is.</param>
[GenerateJson("genre")]
internal sealed partial record CategoryItem(
    string Title = "", string? Subtitle = null, string? Icon = null, string? Image = null,
    string Gradient = "songs gradient", int Wave = 0, string? Badge = null, string? Tag = null, string? Link = null,
    bool? DisableShadow = null) : CardItem
{
    /// <summary>The keywords, if there are several.</summary>
    public IReadOnlyList<string>? Tags { get; init; }
}

/// <summary>The card of a genre, of several genres, or of a playlist in a row. It opens their songs.</summary>
public sealed class CategoryCardRenderer : ContentItemRenderer
{
    public const float Width = 112;

    /// <summary>The minimum font size of a long name. Playlists may differ only in the number at its end.</summary>
    private const float MinTextSize = 12;

    private string _link = "";

    private CategoryCardRenderer() { }

    public static SceneObject Build()
    {
        CategoryCardRenderer card = new();
        return CardBackground.Build(
            "Genre card", Anchored.TopLeft(0, 0, Width, 96), 16, card, () => RouterSingleton.PushUrl(card._link));
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        CategoryItem item = new(json);
        var tags = item.Tags ?? [item.Tag ?? ReadKeyword(item.Link ?? "")];
        _link = item.Link
            ?? $"play/?{string.Join('&', tags.Select(static tag => "tag=" + HttpUtility.UrlEncode(tag)))}&m=minimized";
        if (item.DisableShadow is { } isFlat)
            Object.GetOrAdd<RoundedImage>().Shadow = isFlat ? null : Theme.Elevation("1");
        // The cards of playlists have the number of songs as their subtitle.
        var songs = item.Badge is not null || item.Subtitle is null ? FindSongs(tags) : null;
        var count = songs is null ? "" : PlaylistCardRenderer.FormatSongCount(songs.Length);
        // Until the catalogue has loaded, the songs aren't known, and count as new.
        var isNew = item.Badge is not null && songs?.Any(IsUnseen) != false;
        var icon = item.Icon ?? SongGenreImageHelper.GetImageName(item.Title);
        Body.ReplaceChildren([
            Pictures.Tile(Anchored.TopLeft(8, 8, Rect.Width - 16, 42), icon, item.Gradient, item.Wave)
                .WithPicture(item.Image, context, this),
            BuildLine(item.Title, "Title 2", 53, 22),
            BuildLine(item.Subtitle ?? count, "Caption 2", 74, 16),
            .. isNew ? new[] { NewSongsBadge.Build(Anchored.TopRight(-5, -5, NewDot.Size, NewDot.Size)) } : [],
        ]);
    }

    /// <summary>Returns the keyword at the end of a link: "soft rock" for "genres/Soft+rock".</summary>
    private static string ReadKeyword(string link) => HttpUtility.UrlDecode(link.Split('?', '#')[0].Split('/')[^1]);

    private static SceneObject BuildLine(string text, string style, float y, float height)
    {
        var line = Parts.Line(text, style, Anchored.Top(height, y, 8), HorizontalAlignment.Center);
        line.Get<TextLabel>()?.MinSize = MinTextSize;
        return line;
    }

    private static bool IsUnseen(string song) =>
        CoreModelLocator.CoreModel.Value.ContentVisits.GetSongVisitState(song) < ContentState.Visited;

    /// <summary>Finds the songs with some tags, without those that are hidden or not offered. Returns null until the
    /// catalogue has loaded.</summary>
    private static string[]? FindSongs(IReadOnlyList<string> tags)
    {
        if (ServiceManager.GetInstance<MusicContentIndex>() is not { Built.IsResolved: true } index ||
            ServiceManager.GetInstance<IMusicContentService>() is not { } content)
        {
            return null;
        }

        var hidden = CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs.ToHashSet();
        // One tag may have thousands of songs, and none twice.
        var songs = tags is [var tag] ? index.SongsByKeyword(tag) : tags.SelectMany(index.SongsByKeyword).Distinct();
        return [.. songs.Where(song => !hidden.Contains(song) && content.IsOffered(song))];
    }
}
