using System.Text;

namespace Engine;

/// <summary>The style that tags give to the characters between them.</summary>
/// <param name="Rise">The distance above the baseline.</param>
/// <param name="Width">The same width for every character, or 0 to leave each its own.</param>
internal readonly record struct CharStyle(
    FontWeight Weight, float Size, bool Italic = false, float Rise = 0, Colour? Colour = null, Length Width = default);

/// <summary>Separates a text from its tags, which become styles. A tag without an end holds up to the end of the text.
/// Unknown tags are shown as text.</summary>
internal sealed class RichText
{
    /// <summary>The font size of superscripts, relative to that of the text around them.</summary>
    private const float SuperscriptSize = 0.6f;
    /// <summary>How far superscripts are raised, relative to the font size of the text around them.</summary>
    private const float SuperscriptRise = 0.36f;
    private readonly StringBuilder _plain = new();
    private readonly List<(string Tag, CharStyle Before)> _open = [];
    private CharStyle _style;

    public RichText(string source, in TextStyle style, bool withTags)
    {
        _style = new CharStyle(style.Weight, style.Size);
        if (withTags && source.Contains('<'))
        {
            Read(source);
            source = _plain.ToString();
        }
        else if (source.Length > 0)
        {
            Styles.Add((0, _style));
        }

        source = source.Replace('\t', ' ');
        Plain = style.Capitals ? source.ToUpperInvariant() : source;
    }

    public string Plain { get; }

    /// <summary>The styles, each with the index of its first character.</summary>
    public List<(int From, CharStyle Style)> Styles { get; } = [];

    /// <summary>What tags change about lines, each with the index of the first character after the tag.</summary>
    public List<(int At, LineMark Mark)> LineMarks { get; } = [];

    private void Read(string source)
    {
        var from = 0;
        while (source.IndexOf('<', from) is var start and >= 0 &&
            source.AsSpan(start + 1).IndexOfAny('<', '>') is var length and >= 0)
        {
            Append(source[from..start]);
            from = start + 1 + length;
            if (source[from] == '>' && ApplyTag(source.Substring(start + 1, length)))
                from++;
            else
                Append(source[start..from]);
        }

        Append(source[from..]);
    }

    private void Append(string text)
    {
        if (text.Length == 0)
            return;
        if (Styles.Count == 0 || Styles[^1].Style != _style)
            Styles.Add((_plain.Length, _style));
        _plain.Append(text);
    }

    /// <summary>Applies a tag, given without its brackets. Returns false if it is unknown.</summary>
    private bool ApplyTag(string tag)
    {
        if (tag.StartsWith('/'))
            return CloseTag(tag[1..].Trim().ToLowerInvariant());
        var equals = tag.IndexOf('=');
        var name = (equals < 0 ? tag : tag[..equals]).Trim().ToLowerInvariant();
        var value = equals < 0 ? "" : tag[(equals + 1)..].Trim().Trim('"', '\'');
        var before = _style;
        switch (name)
        {
            case "b":
                _style = _style with { Weight = FontWeight.Bold };
                break;
            case "i":
                _style = _style with { Italic = true };
                break;
            case "sup":
                _style = _style with
                {
                    Size = _style.Size * SuperscriptSize,
                    Rise = _style.Rise + _style.Size * SuperscriptRise,
                };
                break;
            case "color" when Colour.TryParse(value, out var colour):
                _style = _style with { Colour = colour };
                break;
            case "font" when value.Length > 0:
                _style = _style with { Weight = FindWeight(value) };
                break;
            case "mspace" when Length.Parse(value) is { } width:
                _style = _style with { Width = width };
                break;
            case "indent" when Length.Parse(value) is { } indent:
                LineMarks.Add((_plain.Length, new LineMark.Indent(indent)));
                break;
            case "pos" when Length.Parse(value) is { } position:
                LineMarks.Add((_plain.Length, new LineMark.Position(position)));
                return true;
            case "align" when Enum.TryParse<HorizontalAlignment>(value, ignoreCase: true, out var align):
                LineMarks.Add((_plain.Length, new LineMark.Align(align)));
                break;
            default:
                return false;
        }

        _open.Add((name, before));
        return true;
    }

    private bool CloseTag(string name)
    {
        var index = _open.FindLastIndex(o => o.Tag == name);
        if (index < 0)
            // A closing tag without an opening one is left out, if the tag is known.
            return name is "b" or "i" or "sup" or "color" or "font" or "mspace" or "indent" or "align" or "pos";
        var before = _open[index].Before;
        _style = name switch
        {
            "b" or "font" => _style with { Weight = before.Weight },
            "i" => _style with { Italic = before.Italic },
            "sup" => _style with { Size = before.Size, Rise = before.Rise },
            "color" => _style with { Colour = before.Colour },
            "mspace" => _style with { Width = before.Width },
            _ => _style,
        };
        if (name == "indent")
            LineMarks.Add((_plain.Length, new LineMark.Indent(default)));
        if (name == "align")
            LineMarks.Add((_plain.Length, new LineMark.Align(null)));
        _open.RemoveAt(index);
        return true;
    }

    /// <summary>Returns the weight of a font name. Authored texts name fonts of several typefaces, of which only the
    /// weight is used.</summary>
    private static FontWeight FindWeight(string font)
    {
        foreach (var weight in (ReadOnlySpan<FontWeight>)
            [FontWeight.SemiBold, FontWeight.Bold, FontWeight.Medium, FontWeight.Light, FontWeight.Thin])
        {
            if (font.Contains(weight.ToString(), StringComparison.OrdinalIgnoreCase))
                return weight;
        }

        return FontWeight.Regular;
    }
}
