using Orvo.UI;

namespace Tirro.UI;

/// A title, a few words and up to three buttons, below one another. The first button is the one to take.
public static class MessagePopup
{
    /// Waits for its turn, and answers with what was chosen.
    public static Promise<ModalResult> Show(string title, string body, params IReadOnlyList<string> buttons)
    {
        Promise<ModalResult> result = new();
        if (PopupManager.Instance is { } popups)
            popups.Enqueue(Build(title, body, result, buttons), result.Then(static _ => { }));
        else
            result.Reject(new InvalidOperationException("The scene shows no popups."));
        return result;
    }

    /// Ends with the place of the chosen button and its title.
    public static SceneObject Build(string title, string body, Promise<ModalResult> result, params IReadOnlyList<string> buttons)
    {
        if (buttons.Count == 0)
            buttons = ["Ok"];
        SceneObject content = new("Content") { RectNode.Fill() };
        var y = 32f;
        y += Add(content, title, "Heading 1", y) + 12;
        y += Add(content, body, "Body 1", y) + 28;
        for (var i = 0; i < buttons.Count; i++, y += Buttons.Height + 8)
            content.Add(ButtonOf(buttons[i], i, y, result));
        RectNode place = new() { SizeDelta = new(PopupFrame.Width, y + 12) };
        return PopupFrame.Animated(new SceneObject("Message", active: false)
        {
            place, new Group(), new RoundedImage { Radius = PopupFrame.Radius, Shadow = Looks.Elevation("3") }, new Ending { Result = result },
            content,
        });
    }

    private static float Add(SceneObject content, string text, string style, float y)
    {
        TextLabel label = new()
        {
            Text = text, Colour = Looks.TextColour(style), Style = Looks.Text(style) with { Align = HorizontalAlignment.Center },
        };
        var place = At(y, 0);
        content.Add(new SceneObject(text) { place, label });
        return place.Height = label.PreferredHeight;
    }

    private static SceneObject ButtonOf(string title, int place, float y, Promise<ModalResult> result)
    {
        void Choose() => result.TryResolve(new(place, title));
        return place == 0 ? Buttons.Primary(title, Choose, At(y, Buttons.Height)) : Buttons.Quiet(title, Choose, At(y, Buttons.Height));
    }

    private static RectNode At(float y, float height) => new()
    {
        Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), Position = new(0, -y), SizeDelta = new(PopupFrame.Width - 2 * PopupFrame.Margin, height),
    };

    /// A popup that goes without an answer has none.
    private sealed class Ending : Component
    {
        public Promise<ModalResult>? Result { get; set; }

        protected override void DestroyStep() => Result?.TryResolve(new(-1, null));
    }
}
