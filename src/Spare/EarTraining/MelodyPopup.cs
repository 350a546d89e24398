namespace Tirro.EarTraining;

/// <summary>A panel that slides in from below after a while, and shows either a dialog or a melody.</summary>
internal sealed class MelodyPopup(SceneObject dialog, SceneObject melody) : Behaviour
{
    private const float SlideSeconds = 1;
    /// <summary>The distance of the hidden panel below its final position, in addition to its height.</summary>
    private const float Margin = 100;

    /// <summary>The time in seconds before the panel appears.</summary>
    public float AppearDelay { get; init; } = 5;

    public void ShowMelody() => Show(isMelody: true);

    public void ShowDialog() => Show(isMelody: false);

    protected override void StartStep()
    {
        var rect = Object.Rect;
        var finalPosition = Object.Rect.Position;
        var hiddenPosition = finalPosition - new Vector2(0, rect.Height + Margin);
        rect.Position = hiddenPosition;
        Sequence entrance = new(this);
        var slide = rect.TweenFloat(
            static () => 0, progress => rect.Position = Vector2.Lerp(hiddenPosition, finalPosition, progress), 1,
            SlideSeconds);
        entrance.Insert(AppearDelay, slide.Ease(Ease.OutBounce));
    }

    private void Show(bool isMelody)
    {
        dialog.Active = !isMelody;
        melody.Active = isMelody;
    }
}
