/*
 * Loads the player and popup configurations and compares a few values, so that reading a file
 * doesn't lose the remaining defaults.
 */
using Tirro.PlayAlong;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class TextAssetTests : StageTest
{
    [Fact]
    public void AConfigurationFileKeepsTheOtherDefaults()
    {
        var player = TirrookeConfiguration.Load();
        Assert.Equal((1, "Cancel"), (player.RecEnabledColor.A, player.LoadingScreenButtonText));
        Assert.Equal(["I'm in", "Not for me"], PopupContentConfiguration.Load().SevenDayButtonTexts);
    }
}
