using System.Globalization;
using SkiaSharp;

namespace Engine;

/// <summary>Finds system fonts for characters that the app's typeface lacks, such as letters of other scripts in a
/// name.</summary>
internal static class FallbackFonts
{
    private static readonly Dictionary<(int Character, bool Bold), FontFace?> ByCharacter = [];
    private static readonly Dictionary<string, FontFace?> ByName = [];

    /// <summary>Loads the lists of fonts on other threads. Otherwise the first text could have to wait until the system
    /// has read all its font files.</summary>
    public static void Prepare()
    {
        Task.Run(static () => SKFontManager.Default).LogErrors();
        Task.Run(FontFiles.Preload).LogErrors();
    }

    /// <summary>Returns a system font that has the character, or null if there is none.</summary>
    public static FontFace? Find(int character, FontWeight weight)
    {
        var bold = weight >= FontWeight.SemiBold;
        if (ByCharacter.TryGetValue((character, bold), out var cached))
            return cached;
        var found = IsLetterOrSign(character) ? Search(character, bold) : null;
        ByCharacter[(character, bold)] = found;
        return found;
    }

    /// <summary>Whether a font can have the character. For others, such as control characters, the search through all
    /// fonts would be in vain.</summary>
    private static bool IsLetterOrSign(int character) =>
        CharUnicodeInfo.GetUnicodeCategory(character) is not (
            UnicodeCategory.OtherNotAssigned or UnicodeCategory.PrivateUse or UnicodeCategory.Surrogate or
            UnicodeCategory.Control or UnicodeCategory.Format);

    private static FontFace? Search(int character, bool bold)
    {
        var style = bold ? SKFontStyle.Bold : SKFontStyle.Normal;
        // Prefers a font that is in use already, so that a word looks even.
        foreach (var face in ByName.Values)
        {
            if (face is not null && face.Typeface.IsBold == bold && face.Has(character))
                return face;
        }

        if (SKFontManager.Default.MatchCharacter(null, style, null, character) is { } matched)
            return Open(matched);
        // Some systems can't search by character. Then the fonts are asked one by one, sans serif ones first, which fit
        // better.
        foreach (var family in SKFontManager.Default.FontFamilies.OrderBy(f => !f.Contains("Sans")))
        {
            if (SKFontManager.Default.MatchFamily(family, style) is { } typeface && Has(typeface, character))
                return Open(typeface);
        }

        return null;
    }

    private static bool Has(SKTypeface typeface, int character)
    {
        using SKFont font = new(typeface);
        return font.ContainsGlyph(character);
    }

    private static FontFace? Open(SKTypeface typeface)
    {
        var name = $"{typeface.FamilyName} {typeface.FontWeight}";
        if (ByName.TryGetValue(name, out var face))
            return face;
        using var stream = typeface.OpenStream(out var index);
        face = stream is null ? null : new FontFace(typeface, SKData.Create(stream), index);
        ByName[name] = face;
        return face;
    }
}
