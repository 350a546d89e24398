/*
 * Builds tweens that move one property from its current value to a given one. Each method hands a
 * reader, a writer, the final value and an interpolation function to a ValueTween, whose base
 * constructor registers it with the running stage, so it plays without a further call. The start
 * value is read when the tween begins, after any delay, not when the method is called. The
 * property name decides which older tween of the same target a new one ends, so methods that
 * change the same thing share a name.
 */
namespace Engine;

/// <summary>Tweens of the properties that are animated most. They take the final value and the seconds.</summary>
public static class TweenExtension
{
    public static ValueTween<Vector2> TweenPosition(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "position", () => rect.Position, v => rect.Position = v, to, seconds);

    /// <summary>
    /// Shares the name "position" with the other two position tweens and with the punch and shake
    /// of the position, so that they replace one another instead of writing to the same rectangle
    /// in turn.
    /// </summary>
    public static ValueTween<Vector2> TweenLocalPosition(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "position", () => rect.LocalPosition, v => rect.LocalPosition = v, to, seconds);

    public static ValueTween<Vector2> TweenWorldPosition(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "position", () => rect.WorldPosition, v => rect.WorldPosition = v, to, seconds);

    public static ValueTween<Vector2> TweenSizeDelta(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "size", () => rect.SizeDelta, v => rect.SizeDelta = v, to, seconds);

    /// <summary>
    /// The two anchors have different names, so both can be animated at once on one rectangle.
    /// </summary>
    public static ValueTween<Vector2> TweenAnchorMin(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "anchorMin", () => rect.AnchorMin, v => rect.AnchorMin = v, to, seconds);

    public static ValueTween<Vector2> TweenAnchorMax(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "anchorMax", () => rect.AnchorMax, v => rect.AnchorMax = v, to, seconds);

    public static ValueTween<Vector2> TweenScale(this RectNode rect, Vector2 to, float seconds) =>
        TweenVector(rect, "scale", () => rect.Scale, v => rect.Scale = v, to, seconds);

    /// <summary>
    /// Uses the same factor for both axes: 1.5 becomes (1.5, 1.5).
    /// </summary>
    public static ValueTween<Vector2> TweenScale(this RectNode rect, float to, float seconds) =>
        rect.TweenScale(new Vector2(to), seconds);

    /// <summary>Turns to this angle in degrees. If it is more than 360 away, the rectangle turns by more than a full
    /// circle.</summary>
    public static ValueTween<float> TweenRotation(this RectNode rect, float to, float seconds) =>
        new(rect, "rotation", () => rect.Rotation, v => rect.Rotation = v, to, seconds, Lerp.Floats);

    public static ValueTween<Colour> TweenColour(this Graphic graphic, Colour to, float seconds) =>
        new(graphic, "colour", () => graphic.Colour, v => graphic.Colour = v, to, seconds, Lerp.Colours);

    /// <summary>
    /// Takes the colour afresh at each write and replaces its alpha, so changes made to the colour
    /// meanwhile aren't overwritten by an old copy. The name differs from "colour", so this tween
    /// and a colour tween don't end each other.
    /// </summary>
    public static ValueTween<float> TweenAlpha(this Graphic graphic, float to, float seconds) =>
        new(graphic, "alpha", () => graphic.Colour.A, v => graphic.Colour = graphic.Colour.WithAlpha(v), to, seconds,
            Lerp.Floats);

    public static ValueTween<float> TweenAlpha(this Group group, float to, float seconds) =>
        new(group, "alpha", () => group.Alpha, v => group.Alpha = v, to, seconds, Lerp.Floats);

    /// <summary>
    /// The material property's own name identifies the tween, so different properties of one
    /// material can be animated side by side.
    /// </summary>
    public static ValueTween<float> TweenNumber(this Material material, string name, float to, float seconds) =>
        new(
            material, name, () => material.GetNumber(name), v => material.SetNumber(name, v), to, seconds,
            Lerp.Floats);

    public static ValueTween<Colour> TweenColour(this Material material, string name, Colour to, float seconds) =>
        new(
            material, name, () => material.GetColour(name), v => material.SetColour(name, v), to, seconds,
            Lerp.Colours);

    /// <summary>Changes any number that can be read and written.</summary>
    public static ValueTween<float> TweenFloat(
        this object target, Func<float> read, Action<float> write, float to, float seconds) =>
        new(target, null, read, write, to, seconds, Lerp.Floats);

    /// <summary>
    /// Lerp.Vectors doesn't clamp, so an easing that goes beyond 1 overshoots: from 0 to 100, an
    /// amount of 1.1 writes 110.
    /// </summary>
    private static ValueTween<Vector2> TweenVector(
        RectNode rect, string propertyName, Func<Vector2> read, Action<Vector2> write, Vector2 to, float seconds) =>
        new(rect, propertyName, read, write, to, seconds, Lerp.Vectors);
}
