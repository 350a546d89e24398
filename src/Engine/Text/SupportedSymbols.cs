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
        StringBuilder known = new();
        var signs = StringInfo.GetTextElementEnumerator(text);
        while (signs.MoveNext())
        {
            var sign = signs.GetTextElement();
            if (Rune.TryGetRuneAt(sign, 0, out var first)
                && Rune.GetUnicodeCategory(first) == UnicodeCategory.OtherSymbol
                && !FontFace.Of(weight).Has(first.Value) && FallbackFonts.Find(first.Value, weight) is null)
            {
                continue;
            }

            known.Append(sign);
        }

        return known.ToString().Trim();
    }
}
