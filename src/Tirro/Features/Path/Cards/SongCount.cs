using System.Globalization;
using Modules.Content.Search;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Learning;

/// <summary>How many songs there are of a kind that a card names by tags.</summary>
internal static class SongCount
{
    /// <summary>In the words that the card has for it. Nothing is shown before the songs are known, or where there are
    /// none.</summary>
    public static void Show(JsonNode category, TextLabel label) => Find(category, label).LogErrors();

    private static async Task Find(JsonNode category, TextLabel label)
    {
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(SongCount));
        await index.Built;
        // The page that the card leads to leaves them out as well.
        var hidden = CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs.ToHashSet();
        var count = index.Search(null, category["tags"].Items.Select(static tag => tag.AsText))
            .Count(song => !hidden.Contains(song.Key));
        if (count > 0 && label.Exists)
            label.Text = string.Format(CultureInfo.InvariantCulture, category["format"].AsText, count);
    }
}
