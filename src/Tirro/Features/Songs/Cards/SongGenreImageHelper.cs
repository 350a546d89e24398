namespace Tirro.Browser;

/// <summary>Which drawing stands for a genre of the catalogue.</summary>
internal static class SongGenreImageHelper
{
    public const string Unclassified = "songs";

    /// <summary>The name of a drawing among the icons.</summary>
    public static string GetImageName(string genre) => SongGenre.PictureOf(genre) ?? Unclassified;
}
