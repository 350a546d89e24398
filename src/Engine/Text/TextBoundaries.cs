using System.Globalization;

namespace Engine;

/// <summary>Finds boundaries between words, and between characters as readers count them, which may have several code
/// points.</summary>
internal static class TextBoundaries
{
    /// <summary>Returns the last character boundary up to this index.</summary>
    public static int SnapToCharacter(string text, int place)
    {
        var at = 0;
        while (at < text.Length && Next(text, at) <= place)
            at = Next(text, at);
        return at;
    }

    public static int Next(string text, int place) =>
        place >= text.Length ? text.Length : place + StringInfo.GetNextTextElementLength(text, place);

    public static int Previous(string text, int place) => place <= 0 ? 0 : SnapToCharacter(text, place - 1);

    public static int NextWord(string text, int place)
    {
        while (place < text.Length && !char.IsWhiteSpace(text[place]))
            place++;
        while (place < text.Length && char.IsWhiteSpace(text[place]))
            place++;
        return place;
    }

    public static int PreviousWord(string text, int place)
    {
        while (place > 0 && char.IsWhiteSpace(text[place - 1]))
            place--;
        return WordStart(text, place);
    }

    public static int WordStart(string text, int place)
    {
        while (place > 0 && !char.IsWhiteSpace(text[place - 1]))
            place--;
        return place;
    }

    public static int WordEnd(string text, int place)
    {
        while (place < text.Length && !char.IsWhiteSpace(text[place]))
            place++;
        return place;
    }
}
