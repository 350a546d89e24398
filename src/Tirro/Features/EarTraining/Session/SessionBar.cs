using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// Below a question or an explanation: what was right, and the way on.
internal sealed class SessionBar
{
    public const float Height = 132;

    private const float Radius = 28;

    private readonly TextLabel _message = Parts.Label("", "Body 2", "text-primary", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _again, _next, _comment;
    private readonly TextLabel _nextText;

    public SessionBar(Action next, Action again)
    {
        _next = Buttons.Primary("Next exercise", next, Place.Middle(160, Buttons.Height));
        _next.Get<LayoutElement>()?.Flexible = new(1, -1);
        _again = Buttons.Secondary("Hear again", again, Place.Middle(160, Buttons.Height), "replay");
        _again.Get<LayoutElement>()?.Flexible = new(1, -1);
        _nextText = _next.GetBelow<TextLabel>()!;
        _comment = new("Comment")
        {
            new LayoutElement { Preferred = new(-1, 36) }, Parts.Icon("info", Place.Left(0, 22, 22), "blue/400"),
            new SceneObject("Words") { Place.Inside(34, 0, 0, 0), _message },
        };
        Object = new("Way on")
        {
            Place.Bottom(Height),
            new RoundedImage { Radius = new(Radius, Radius, 0, 0), Shadow = Looks.Elevation("bar") },
            new VerticalGroup { Spacing = 8, ForceExpand = (true, false), Alignment = new(0.5f, 0) },
            new ReadingWidth { Top = 12, Bottom = 22 }, _comment,
            new SceneObject("Buttons")
            {
                new LayoutElement { Preferred = new(-1, Buttons.Height) }, new HorizontalGroup { Spacing = 10 },
                _again, _next,
            },
        };
    }

    public SceneObject Object { get; }

    public string NextText { set => _nextText.Text = value; }

    public bool CanGoOn { set => _next.Require<SimpleButton>().Disabled = !value; }

    public bool CanHear { set => _again.Active = value; }

    public string Message
    {
        set => (_message.Text, _comment.Active) = (value, value.Length > 0);
    }
}
