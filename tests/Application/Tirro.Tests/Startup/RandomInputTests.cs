/*
 * Sends 150 random actions to the open program and then checks that it can still be used. A seed
 * determines the actions and the frames between them, so a failing run can be repeated with its
 * number. Act performs one action; the test then closes what is open, goes home and tries to leave
 * that page again.
 */
namespace Tirro.Tests;

/// <summary>Clicks, drags, types, resizes the window and follows links at random.</summary>
public sealed class RandomInputTests : ApplicationTest
{
    private static readonly Key[] Keys = [Key.Escape, Key.Tab, Key.Enter, Key.Space, Key.Left, Key.Down];

    private static readonly string[] Links =
    [
        "tirro://home/", "tirro://tune/", "tirro://karaoke/101/player/",
        "tirro://settings/?push=true", "tirro://nowhere/x", "tirro://%%%",
        "tirro://tune/?instrument=ukulelebaritone", "tirro://popup/all?template=popup.xml&frame=Default&Title=Hi",
        "tirro://popup/all?template=../secret", "tirro:////?&&=", "file:///etc/passwd", "tirro://home/?onboarding=x",
    ];

    private static readonly (int Width, int Height)[] Sizes = [(412, 892), (892, 412), (231, 500), (820, 1180)];

    private static bool IsHome => RouterSingleton.CurrentUrl.StartsWith("home/", StringComparison.Ordinal);

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void TheInterfaceRespondsAfterRandomInput(int seed)
    {
        Open();
        Random random = new(seed);
        for (var i = 0; i < 150 && !Host.Stage.HasQuit; i++)
        {
            Act(random);
            Host.Step(random.Next(1, 50));
        }

        if (Host.Stage.HasQuit)
            return;
        // The clicks below use fixed coordinates, 3 units from the corner of a window of this
        // size, and a random action may have left another size.
        Host.Resize(412, 892);
        for (var i = 0; i < 5; i++)
        {
            // Clicks beside any open popup.
            Host.Click(new Vector2(409, 889));
            Host.Step(60);
        }

        // A link may still open another page in between.
        RouterSingleton.PushUrl("home/");
        Host.StepUntil(() => IsHome);
        // The condition also acts: it clicks "Tune" whenever the home page is shown, and holds
        // once that page has been left. A click that something swallows is thus repeated.
        Host.StepUntil(() =>
        {
            Host.Step(60);
            if (IsHome)
                Host.Click("Tune");
            Host.Step(60);
            return !IsHome;
        }, 60);
    }

    /// <summary>
    /// Of 40 equally likely numbers, 0 to 2 stand for a link, a resize and a pause of up to 89
    /// minutes, 3 to 7 for a key, 8 to 11 for a drag, and the other 28 for a click. The position is
    /// drawn even if it isn't used; another number or order of draws changes what every seed does.
    /// </summary>
    private void Act(Random random)
    {
        var size = Host.Stage.Surface.Size;
        Vector2 position = new(random.NextSingle() * size.X, random.NextSingle() * size.Y);
        switch (random.Next(40))
        {
            case 0:
                Host.OpenLink(Links[random.Next(Links.Length)]);
                break;
            case 1:
                var (width, height) = Sizes[random.Next(Sizes.Length)];
                Host.Resize(width, height);
                break;
            case 2:
                Host.Pause();
                Host.Time.Advance(TimeSpan.FromMinutes(random.Next(90)));
                Host.Resume();
                break;
            case < 8:
                Host.PressKey(Keys[random.Next(Keys.Length)]);
                break;
            case < 12:
                Host.Drag(
                    position, new(random.NextSingle() * size.X, random.NextSingle() * size.Y), random.Next(1, 20));
                break;
            default:
                Host.Click(position);
                break;
        }
    }
}
