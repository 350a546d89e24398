using System.Globalization;
using Modules.Content.Search;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Counts the songs with the tags that a card's JSON names.</summary>
internal static class SongCount
{
    /// <summary>Sets the label to the number of songs, in the format that the card gives. The label stays as it is
    /// until the songs are loaded, and if there are none.</summary>
    public static void Show(JsonNode category, TextLabel label) => UpdateLabel(category, label).LogErrors();

    private static async Task UpdateLabel(JsonNode category, TextLabel label)
    {
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(SongCount));
        await index.Built;
        // The page behind the card doesn't list hidden songs either.
        var hidden = CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs.ToHashSet();
        var count = index.Search(null, category["tags"].Items.Select(static tag => tag.AsText))
            .Count(song => !hidden.Contains(song.Key));
        if (count > 0 && label.Exists)
            label.Text = string.Format(CultureInfo.InvariantCulture, category["format"].AsText, count);
    }
}
