/*
 * Checks controls that let the learner choose one of several options: the instrument popup, a
 * group of tabs, and a selection with a continue button. Each test wires the components by hand,
 * shows them on a bare stage, chooses something, and compares the visible state with the value
 * that was stored or reported.
 */
using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Practice.Tests;

/// <summary>Small components for selecting options.</summary>
public sealed class ChoiceTests : StageTest
{
    [Theory]
    [InlineData("UkuleleBaritone", TuningType.Baritone)]
    [InlineData("ukulele", TuningType.Standard)]
    public void ChoosingAnInstrumentStoresItAndClosesThePopup(string type, TuningType tuning)
    {
        PopupResolver popup = new();
        InstrumentTypeSetter setter = new();
        Show(new SceneObject("Question") { popup, setter }, new("Learner") { new TirroModelOwner() });
        // The result is compared with a new value that has only the tuning set, so this page state
        // must not survive the choice.
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(
            static data => data with { LearnPageState = LearnPageState.Courses });
        // Changes are collected and take effect in a batch, so one is applied before the choice
        // and another before its results are read.
        MutableObservable.ApplyUpdateBatch();
        setter.SetUkulele(type);
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal($"{tuning}", popup.Dismissed.Value);
        Assert.Equal(new(tuning), CoreModelLocator.CoreModel.Value.InstrumentDefinitionData);
    }

    [Fact]
    public void PressingTheSelectedTabKeepsIt()
    {
        Toggle[] toggles = [new(), new(), new()];
        TunerSettingsTabGroup tabs = new() { ToggleButtons = toggles };
        List<int> values = [];
        tabs.OnValueChanged.AddListener(values.Add);
        Show([new("Tabs") { tabs }, .. toggles.Select(static (toggle, i) => new SceneObject($"Tab {i}")
        {
            At(100 * i, 0, 90, 40), new Touchable(), toggle,
        })]);
        // The second press on tab 1 must not switch it off, though it is reported again, hence 1
        // twice in the values.
        foreach (var tab in new[] { 1, 1, 2 })
        {
            Host.Click($"Tab {tab}");
            Host.Step(3);
            Assert.Equal([tab == 0, tab == 1, tab == 2], toggles.Select(static toggle => toggle.IsOn));
        }

        Assert.Equal([1, 1, 2], values);
    }

    [Fact]
    public void TheContinueButtonNeedsASelection()
    {
        SceneObject[] marks = [new("One"), new("Two")], wide = [new("One"), new("Two")];
        SceneObject[] buttons =
            [.. Enumerable.Range(0, 4).Select(static i => Buttons.Primary($"{i}", static () => { }))];
        StrumStartSelection selection = new()
        {
            SelectButtons = marks, SelectButtonsLandscape = wide, ContinueButton = buttons[0].GetOrAdd<SimpleButton>(),
            ContinueButtonInactive = buttons[1].GetOrAdd<SimpleButton>(),
            ContinueButtonLandscape = buttons[2].GetOrAdd<SimpleButton>(),
            ContinueButtonLandscapeInactive = buttons[3].GetOrAdd<SimpleButton>(),
        };
        Show([new("Options") { selection }, new SceneObject("Upright").With(marks),
            new SceneObject("Wide", active: false).With(wide), .. buttons]);
        // The order is continue, its inactive look, and the same two for landscape. Without a
        // selection, only the inactive looks are shown.
        Assert.Equal([false, true, false, true], buttons.Select(static button => button.Active));
        selection.SelectButton(1);
        // Only the upright pair changes, as the landscape options are under an inactive parent.
        Assert.Equal([true, false, false, true], buttons.Select(static button => button.Active));
        Assert.Equal([false, true], marks.Select(static mark => mark.Active));
    }
}
