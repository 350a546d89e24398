using System.Globalization;
using Modules.Content.Search;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Songs whose number a card shows.</summary>
/// <param name="Format">The text, with {0} for the number.</param>
[GenerateJson]
internal sealed partial record SongCategory(string Format = "")
{
    public IReadOnlyList<string> Tags { get; init; } = [];
}

/// <summary>Counts the songs of a category.</summary>
internal static class SongCount
{
    /// <summary>Sets the label to the number of songs, in the format that the card gives. The label stays as it is
    /// until the songs are loaded, and if there are none.</summary>
    public static void Show(SongCategory category, TextLabel label) => UpdateLabel(category, label).LogErrors();

    private static async Task UpdateLabel(SongCategory category, TextLabel label)
    {
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(SongCount));
        await index.Built;
        // The page behind the card doesn't list hidden songs either.
        var hidden = CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs.ToHashSet();
        var count = index.Search(null, category.Tags)
            .Count(song => !hidden.Contains(song.Key));
        if (count > 0 && label.Exists)
            label.Text = string.Format(CultureInfo.InvariantCulture, category.Format, count);
    }
}
