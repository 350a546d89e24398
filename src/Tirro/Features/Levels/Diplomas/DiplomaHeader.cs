/*
 * Draws the top of a diploma's page: stars and a medal over an arc that has to be built for a
 * definite width. Build puts the component and its still empty arc object into the header.
 * EnableStep and SizeChanged then both lead to RebuildArc, which fills the arc once the width is
 * known.
 */
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The header of a diploma's page: an arc in the unit's colours over the whole width, with its
/// medal.</summary>
internal sealed class DiplomaHeader : Component, ISizeListener
{
    public const float Height = 212;

    private const float ArcHeight = 182;

    private readonly SceneObject _arc = new("Arc") { RectNode.Fill() };
    private readonly Diploma _diploma;
    /// <summary>
    /// The width for which the arc was last built, or 0 before the first time.
    /// </summary>
    private float _arcWidth;

    private DiplomaHeader(Diploma diploma) => _diploma = diploma;

    public static SceneObject Build(Diploma diploma)
    {
        DiplomaHeader head = new(diploma);
        return new("Diploma head")
        {
            Anchored.Top(Height), new LayoutElement { Ignored = true }, head, head._arc,
            CompletionPopupStars.Build((-122, -108, 24), (120, -96, 20), (-94, -60, 13), (94, -148, 15)),
            new SceneObject("Medal")
            {
                new RectNode { Anchor = new(0.5f, 1), Position = new(0, -140), SizeDelta = new(144) },
                new RoundedImage { Radius = CornerRadius.Capsule },
                Pictures.Medal(Anchored.Middle(128, 128), diploma.Icon, "streak gradient"),
            },
        };
    }

    public void SizeChanged() => RebuildArc();

    protected override void EnableStep() => RebuildArc();

    private void RebuildArc()
    {
        // A width of 0 is skipped, and so is an unchanged one: after 390, another call with 390
        // keeps the arc.
        if (Rect.Width <= 0 || Rect.Width == _arcWidth)
            return;
        _arcWidth = Rect.Width;
        _arc.DestroyChildren();
        _arc.Add(ArcHeader.Build(_diploma.ForegroundGradientKey, _arcWidth, ArcHeight, 30));
    }
}
