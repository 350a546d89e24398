namespace Tirro.UI;

/// <summary>What scrolls fades out below the head of a page, into the colour behind it, instead of being cut off. Until
/// then nothing is covered.</summary>
internal sealed class ScrollEdge : LifecycleBehaviour
{
    private const float Height = 8;

    private readonly RoundedImage _look = new() { TakesHits = false };
    private readonly ScrollView _view;
    private Colour _ground;

    private ScrollEdge(ScrollView view) => _view = view;

    public Colour Ground
    {
        get => _ground;
        set
        {
            if (_ground == value)
                return;
            _ground = value;
            _look.Gradient = new(value, value.WithAlpha(0));
        }
    }

    public static SceneObject Build(ScrollView view, Colour ground)
    {
        ScrollEdge edge = new(view) { Ground = ground };
        return new("Edge") { Place.Top(Height), edge, edge._look };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_view.Moved, _ => Follow());
        Follow();
    }

    private void Follow() =>
        _look.Colour = Colour.White.WithAlpha(Math.Clamp(_view.Content.Position.Y / Height, 0, 1));
}
