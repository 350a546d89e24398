/*
 * Draws the progress of a session as a row of small bars, of which the current one is wider. A new
 * model only sets a flag; LateStep then reads the latest model, builds the dots again if their
 * number has changed, and moves colours and widths to their new values. The list of dots is in the
 * order of the questions, so an index means the same in the model and in the list.
 */
namespace Tirro.EarTraining;

/// <summary>The number of dots, the index of the current one, and whether each earlier question was answered
/// correctly.</summary>
internal sealed record DotProgressIndicatorModel(int DotsCount, int CurrentDotIndex, bool[]? CorrectDots = null);

/// <summary>A dot for each question, which shows whether it is right, wrong, current or still to come.</summary>
internal sealed class DotProgressIndicator : ViewModelComponent<DotProgressIndicatorModel?>
{
    private const float AnimationSeconds = 0.5f;
    private const float DotWidth = 12;
    private const float CurrentDotWidth = 28;
    private const float DotHeight = 8;

    private readonly List<(LayoutElement Size, RoundedImage Look)> _dots = [];
    private bool _needUpdate;

    // The new object becomes this component's Object.
    public DotProgressIndicator(RectNode rect) => _ = new SceneObject("Progress")
    {
        rect, this, new HorizontalGroup { Spacing = 4, Alignment = new(0.5f, 0.5f) },
    };

    protected override void ModelDidUpdate(DotProgressIndicatorModel? newValue)
    {
        base.ModelDidUpdate(newValue);
        // Null cancels a waiting update, and the dots drawn last remain.
        _needUpdate = newValue is not null;
    }

    /// <summary>Updates once per frame, even if the value has changed several times.</summary>
    protected override void LateStep()
    {
        if (!_needUpdate || Value is not { } model)
            return;
        _needUpdate = false;
        var isNew = _dots.Count != model.DotsCount;
        if (isNew)
            CreateDots(model.DotsCount);
        // Dots just built take their look with a duration of zero, as there is no earlier state to
        // move from.
        UpdateDots(model, isNew ? 0 : AnimationSeconds);
    }

    private static string ColourOf(DotProgressIndicatorModel model, int dot)
    {
        // A result goes before the current position, and without results the comparison with null
        // is false. With results [true, false], current index 2 and five dots, the colours are
        // success, primary, blue, grey, grey.
        if (dot < model.CorrectDots?.Length)
            return model.CorrectDots[dot] ? "icon-success" : "action-primary";
        return dot == model.CurrentDotIndex ? "blue/700" : "grey/300";
    }

    private void UpdateDots(DotProgressIndicatorModel model, float seconds)
    {
        for (var i = 0; i < _dots.Count; i++)
        {
            var (size, image) = _dots[i];
            var colour = Theme.Colour(ColourOf(model, i));
            var width = i == model.CurrentDotIndex ? CurrentDotWidth : DotWidth;
            // Only dots that differ from their target get an animation.
            if (image.Colour != colour)
                image.TweenColour(colour, seconds);
            if (size.Preferred.X != width)
            {
                // Starts at the width the dot has now, so a dot still changing goes on from there.
                size.TweenFloat(
                    () => size.Preferred.X, value => size.Preferred = new(value, DotHeight), width, seconds);
            }
        }
    }

    private void DestroyDots()
    {
        // Objects and list entries must go together, or UpdateDots would reach destroyed dots and
        // the count would no longer match the model.
        foreach (var (size, _) in _dots)
            size.Object.Destroy();
        _dots.Clear();
    }

    private void CreateDots(int count)
    {
        DestroyDots();
        for (var i = 0; i < count; i++)
        {
            LayoutElement size = new() { Preferred = new(DotWidth, DotHeight) };
            RoundedImage image = new() { Radius = CornerRadius.Capsule, Colour = Theme.Colour("grey/300") };
            _dots.Add((size, image));
            Object.Add(new SceneObject("Dot") { size, image });
        }
    }
}
