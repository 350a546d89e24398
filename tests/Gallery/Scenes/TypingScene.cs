/*
 * Shows two search fields, one whose text is stripped of blanks and put in capitals, and one whose
 * text is checked. Field builds both and sends what is typed to the developer text with the ID
 * "typed", and the validator writes its verdict to the label told. The constraints and the
 * validator need the text field they work on, so they are added after it is built.
 */
using Orvo.UI.Visual;
using static Gallery.Parts;

namespace Gallery;

/// <summary>Text fields that enforce a format or validate it. The first one has the focus.</summary>
public static class TypingScene
{
    public static SceneObject Build()
    {
        var told = Tirro.UI.Parts.Label("", "Body 1");
        var typed = Tirro.UI.Parts.Label("", "Caption 1", "text-secondary");
        // Each field lies 24 below its caption: 80 and 104, 180 and 204.
        SceneObject code = Field("A code in capitals, without blanks", 104), chord = Field("Letters only", 204);
        // The pattern matches every white space character, so a tab goes as well as a blank.
        code.Add(new TextFieldConstraints
        {
            InputField = code.Get<TextField>()!, PatternToRemove = @"\s",
            Constraint = TextFieldConstraints.TextConstraint.UpperCase,
        });
        code.Add(new TextFieldAutoFocuser());
        chord.Add(new TextFieldValidator
        {
            InputField = chord.Get<TextField>()!, ValidatorRegex = "[A-Za-z]+",
            OnValidInput = { text => told.Text = $"\"{text}\" will do." },
            OnInvalidInput = { text => told.Text = $"\"{text}\" won't do." },
        });
        return new("Typing")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Typing"),
            Text("A code in capitals, without blanks", "Caption 1", 20, 80), code,
            Text("Letters only", "Caption 1", 20, 180), chord, new SceneObject("Told") { At(20, 262, 372, 24), told },
            new SceneObject("Developers")
            {
                At(20, 300, 372, 24), typed, new DeveloperText { ID = "typed", Label = typed },
            },
        };
    }

    /// <summary>Builds a search field whose text is shown for three seconds.</summary>
    private static SceneObject Field(string hint, float y) => Fields.Search(
        hint, static text => DeveloperText.SetTextForAll($"Typed: {text}", "typed", 3), At(20, y, 372, Fields.Height));
}
