namespace Tirro.EarTraining;

/// <summary>A panel that slides in from below after a while, and shows either a dialog or a melody.</summary>
internal sealed class MelodyPopup(SceneObject dialog, SceneObject melody) : Behaviour
{
    private const float Seconds = 1;
    private const float Margin = 100;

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
        entrance.Insert(AppearDelay, rect.TweenFloat(
            static () => 0, progress => rect.Position = Vector2.Lerp(hiddenPosition, finalPosition, progress), 1, Seconds).Ease(Ease.OutBounce));
    }

    private void Show(bool isMelody)
    {
        dialog.Active = !isMelody;
        melody.Active = isMelody;
    }
}
