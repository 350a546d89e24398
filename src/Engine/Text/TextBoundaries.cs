/*
 * Moves UTF-16 indices through a text by scanning it: character steps follow text elements, so
 * that surrogate pairs and combining marks stay whole, while word steps look only at white space,
 * so punctuation counts as part of a word.
 */
using System.Globalization;

namespace Engine;

/// <summary>Finds boundaries between words, and between characters as readers count them, which may have several code
/// points.</summary>
internal static class TextBoundaries
{
    /// <summary>Returns the last character boundary up to this index.</summary>
    public static int SnapToCharacter(string text, int index)
    {
        var boundary = 0;
        // Walks from the start, because an element's extent depends on what precedes it. An index
        // past the end gives the length.
        while (boundary < text.Length && Next(text, boundary) <= index)
            boundary = Next(text, boundary);
        return boundary;
    }

    /// <summary>
    /// Expects a boundary; from inside an element it would measure only the rest.
    /// </summary>
    public static int Next(string text, int index) =>
        index >= text.Length ? text.Length : index + StringInfo.GetNextTextElementLength(text, index);

    /// <summary>
    /// With an element at 1 to 3, index 3 snaps 2 back to 1.
    /// </summary>
    public static int Previous(string text, int index) => index <= 0 ? 0 : SnapToCharacter(text, index - 1);

    public static int NextWord(string text, int index)
    {
        while (index < text.Length && !char.IsWhiteSpace(text[index]))
            index++;
        while (index < text.Length && char.IsWhiteSpace(text[index]))
            index++;
        return index;
    }

    /// <summary>
    /// In "ab  cd", 4 skips the spaces to 2, then reaches 0.
    /// </summary>
    public static int PreviousWord(string text, int index)
    {
        while (index > 0 && char.IsWhiteSpace(text[index - 1]))
            index--;
        return FindWordStart(text, index);
    }

    public static int FindWordStart(string text, int index)
    {
        while (index > 0 && !char.IsWhiteSpace(text[index - 1]))
            index--;
        return index;
    }

    /// <summary>
    /// Between two spaces this and FindWordStart both return the index, an empty range.
    /// </summary>
    public static int FindWordEnd(string text, int index)
    {
        while (index < text.Length && !char.IsWhiteSpace(text[index]))
            index++;
        return index;
    }
}
