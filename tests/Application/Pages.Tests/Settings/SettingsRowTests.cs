/*
 * Gives the second label of the microphone row a long name in a 1280 wide window and expects a
 * single line.
 */
namespace Pages.Tests;

public sealed class SettingsRowTests : ApplicationTest
{
    [Fact]
    public void AWideRowShowsALongMicrophoneNameOnOneLine()
    {
        Open("settings/");
        Host.Resize(1280, 800);
        var name = Host.Find("Microphone").GetAllBelow<TextLabel>()[1];
        name.Text = "Built-in audio of the large computer in the kitchen";
        Host.Step(2);
        Assert.Equal(1, name.Layout.LineCount);
    }
}
