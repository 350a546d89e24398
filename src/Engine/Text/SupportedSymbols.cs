using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>Removes symbols that can't be drawn, for texts that are stored or printed.</summary>
public static class SupportedSymbols
{
    /// <summary>Returns the text without symbols, such as emoji, that no font of this computer has. Letters always
    /// stay.</summary>
    public static string Filter(string text, FontWeight weight)
    {
        StringBuilder supported = new();
        var elements = StringInfo.GetTextElementEnumerator(text);
        while (elements.MoveNext())
        {
            var element = elements.GetTextElement();
            if (Rune.TryGetRuneAt(element, 0, out var first)
                && Rune.GetUnicodeCategory(first) == UnicodeCategory.OtherSymbol
                && !FontFace.Of(weight).Has(first.Value) && FallbackFonts.Find(first.Value, weight) is null)
            {
                continue;
            }

            supported.Append(element);
        }

        return supported.ToString().Trim();
    }
}
