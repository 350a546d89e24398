namespace Orvo.Templating;

/// <summary>Applies the attributes that every object of a template can have: position, size, rotation, tag and
/// visibility.</summary>
internal static class TemplateLayout
{
    public static void Set(SceneObject target, string name, string value)
    {
        switch (name)
        {
            case "anchor":
                var words = TemplateValues.Words(value);
                var horizontal = ReadAnchors(words[0]);
                var vertical = ReadAnchors(words[1]);
                var rect = EnsureRectangle(target);
                rect.AnchorMin = new(horizontal.X, vertical.X);
                rect.AnchorMax = new(horizontal.Y, vertical.Y);
                break;
            case "pos":
                EnsureRectangle(target).Position = ReadPair(value);
                break;
            case "sizeDelta":
                EnsureRectangle(target).SizeDelta = ReadPair(value);
                break;
            case "pivot":
                EnsureRectangle(target).Pivot = ReadPair(value);
                break;
            case "scale":
                EnsureRectangle(target).Scale = ReadPair(value);
                break;
            case "rotate":
                // The scene is flat. A rotation about a horizontal or vertical axis makes an object narrower, or
                // mirrors it.
                var angles = ReadPair(value) * (MathF.PI / 180);
                EnsureRectangle(target).Scale *= new Vector2(MathF.Cos(angles.Y), MathF.Cos(angles.X));
                break;
            case "tag":
                target.Tag = value;
                break;
            case "active":
                target.Active = value != "False";
                break;
            default:
                Log.Warning("Unknown template property " + name);
                break;
        }
    }

    /// <summary>Returns the rectangle. A new one is a point in the centre of the parent.</summary>
    private static RectNode EnsureRectangle(SceneObject target) => target.GetOrAdd<RectNode>();

    private static Vector2 ReadPair(string value)
    {
        var tokens = TemplateValues.Words(value);
        return new(TemplateValues.ParseFloat(tokens[0]), TemplateValues.ParseFloat(tokens[1]));
    }

    /// <summary>Returns the anchors for a word, as fractions of the parent.</summary>
    private static Vector2 ReadAnchors(string word) => word switch
    {
        "left" or "bottom" => Vector2.Zero,
        "right" or "top" => Vector2.One,
        "middle" => new(0.5f),
        "stretch" => new(0, 1),
        _ when word.Split(';') is [var from, var to] =>
            new(TemplateValues.ParseFloat(from), TemplateValues.ParseFloat(to)),
        _ => throw new FormatException($"\"{word}\" is no anchor."),
    };
}
