/*
 * Shows how many lessons of a unit are done, and stamps the card if the unit is completed. Build
 * reads the progress once, so a card doesn't follow later changes. For a completed unit it adds
 * this behaviour and its hidden stamp to the card, and StartStep runs the routine that reveals the
 * stamp.
 */
using Modules.Audio;
using Tirro.Levels;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>A card with the progress within a unit. If the unit is completed, it is stamped.</summary>
internal sealed class UnitProgressCard : Behaviour
{
    private const float StampDelaySeconds = 3;

    private readonly RectNode _stampRect = Anchored.Right(10, 104, 44);
    private readonly Group _stampGroup = new() { Alpha = 0 };
    private readonly SceneObject _stamp;

    private UnitProgressCard()
    {
        _stampRect.Rotation = 8;
        var colour = Theme.Colour("green/forest");
        _stamp = new SceneObject("Stamp", active: false)
        {
            _stampRect, _stampGroup,
            new RoundedImage { Radius = 12, Colour = Theme.Colour("surface-page"), Border = 3, BorderColour = colour },
            Parts.Text("Complete", "Title 2", RectNode.Fill(), "green/forest", HorizontalAlignment.Center,
                VerticalAlignment.Middle),
        };
    }

    public static SceneObject Build(Diploma unit)
    {
        var (_, done, total, isCompleted) = UnitProgressState.ForDiploma(unit);
        SceneObject card = new("Unit")
        {
            new LayoutElement { Preferred = new(-1, 80) },
            new RoundedImage { Radius = 20, Colour = Theme.Colour("surface-" + unit.UnitId) },
            Pictures.SmallMedal(Anchored.Left(12, 56, 56), unit.Icon, unit.ForegroundGradientKey),
            Parts.Line(unit.Name, "Title 2", Anchored.TopLeft(84, 16, 118, 26)),
            Parts.Text($"{done}/{total} lessons", "Caption 1", Anchored.TopLeft(84, 42, 118, 20)),
        };
        if (!isCompleted)
            return card;
        // The behaviour belongs to the card and not to the stamp, which stays inactive until the
        // routine activates it.
        UnitProgressCard celebration = new();
        return card.With(celebration).With(celebration._stamp);
    }

    protected override void StartStep() => StartRoutine(Stamp());

    private IEnumerator<Wait> Stamp()
    {
        yield return Wait.UnscaledSeconds(StampDelaySeconds);
        _stamp.Active = true;
        // Scale and alpha are set before the sequence plays, so that the stamp starts large and
        // faint.
        _stampRect.Scale = new(2.5f);
        _stampGroup.Alpha = 0.3f;
        // The scale falls from 2.5 to 0.9 in 0.5 s while the alpha rises to 1, then it rebounds to
        // 1.025 and settles at 1.
        new Sequence(_stampRect)
            .Append(_stampRect.TweenScale(0.9f, 0.5f).Ease(Ease.InQuad)).Join(
                _stampGroup.TweenAlpha(1, 0.5f).Ease(Ease.InQuad))
            .Append(_stampRect.TweenScale(1.025f, 0.1f).Ease(Ease.OutBack))
            .Append(_stampRect.TweenScale(1, 0.1f).Ease(Ease.InQuad))
            .Play();
        // This equals the length of the first tween, so the sound comes as the stamp lands; change
        // both together.
        yield return Wait.UnscaledSeconds(0.5f);
        SoundManager.Instance?.PlaySound("Stamp");
    }
}
