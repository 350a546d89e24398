using Orvo.UI.Visual;

namespace Orvo.Tests.Ui;

public sealed class VisibilityTests : StageTest
{
    [Theory]
    [InlineData(0.5f, null, null, null, "b")]
    [InlineData(0.5f, 0.2f, 0.2f, 0f, "b")]
    [InlineData(1f, 0.2f, 0.2f, 0.2f, "c")]
    [InlineData(0f, 0f, 0.2f, 0.2f, "b")]
    public void ADeviceKeepsItsVariantOfAnExperiment(float roll, float? a, float? b, float? c, string shown)
    {
        Host.Stage.Preferences.Set("experiment.colours", roll);
        SceneObject Variant(string name, float? weight) =>
            weight is { } w ? new SceneObject(name) { new UIExperimentWeight { Weight = w } } : new SceneObject(name);
        SceneObject root = new("Experiment")
        {
            new UIExperimentVisibilityModifier { ExperimentId = "colours" }, Variant("a", a), Variant("b", b),
            Variant("c", c),
        };
        Show(root);
        Assert.Equal(shown, root.Children.Single(o => o.Active).Name);
    }

    [Theory]
    [InlineData(null, null, false)]
    [InlineData("u", "", true)]
    [InlineData("u", "a@b.example", false)]
    public void ShowsObjectsOnlyToUsersWithoutAnEmail(string? uid, string? email, bool isShown)
    {
        SceneObject target = new("Target");
        UILoginStateControl control = new() { VisibleWhenAnonymous = true, Target = target };
        Show(new SceneObject("Control") { control });
        control.SetValue(new UserIdentity { Uid = uid, Email = email });
        Assert.Equal(isShown, target.Active);
    }

    [Fact]
    public void FormatsAndValidatesTypedText()
    {
        TextLabel label = new();
        TextField field = new() { Label = label };
        List<string> valid = [], invalid = [];
        Show(new SceneObject("Field")
        {
            At(0, 0, 200, 40), field, label,
            new TextFieldConstraints
            {
                InputField = field, Constraint = TextFieldConstraints.TextConstraint.UpperCase, PatternToRemove = " ",
            },
            new TextFieldValidator
            {
                InputField = field, ValidatorRegex = "[A-Z]{3}", OnValidInput = { valid.Add },
                OnInvalidInput = { invalid.Add },
            },
        });
        field.Text = "a b";
        field.Text = "a bc";
        Assert.Equal("ABC", field.Text);
        Assert.Contains("ABC", valid);
        Assert.Contains("AB", invalid);
    }
}
