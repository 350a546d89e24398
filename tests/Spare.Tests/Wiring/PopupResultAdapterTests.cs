/*
 * Checks which dismissed popups a PopupResultAdapter reports, and under which name, by collecting
 * its callbacks in a list.
 */
namespace Spare.Tests;

/// <summary>Reports the name and the result of a closed popup.</summary>
public sealed class PopupResultAdapterTests : StageTest
{
    private readonly List<string> _events = [];

    [Fact]
    public void ReportsTheResultAndNameOfAPopup()
    {
        PopupResultAdapter adapter = new()
        {
            PopupIdObjectName = "Id", OnPopupIdAndResult = { (result, popup) => _events.Add($"{popup}:{result}") },
        };
        Dismissible answered = new();
        answered.Dismiss("ok");
        adapter.OnPopupDismissed(new("Plain"));
        adapter.OnPopupDismissed(new("Open") { new SceneObject("Content") { new Dismissible() } });
        adapter.OnPopupDismissed(new("Frame")
        {
            answered,
            new SceneObject("Id") { new StringGeneratorBehaviour { PropertyList = [new("Name", () => "Streak")] } },
        });
        // Plain has no Dismissible and leaves no entry. Open was not answered, so its result is
        // empty, and it goes by its own name. In Frame, the text generated in the object Id
        // replaces the name.
        Assert.Equal(["Open:", "Streak:ok"], _events);
    }
}
