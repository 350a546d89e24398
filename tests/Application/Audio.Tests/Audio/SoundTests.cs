/*
 * Checks the pool of sources behind SoundManager and the choice of route by AudioRouting, both by
 * stepping the host's frames. The sound test reads its results from the playing sources and the
 * warnings in the log. The routing tests change the output device through the host and collect the
 * events. A lost device is acted on only after a delay, so they step 150 frames before they expect
 * a route.
 */
using Modules.Audio;

namespace Audio.Tests;

public sealed class SoundTests : StageTest
{
    /// <summary>
    /// One second of silence: 44100 frames in one channel at 44100 per second.
    /// </summary>
    private static readonly SoundClip Second = new(44100, 1, 44100);

    [Fact]
    public void SoundsOverlapUntilAllSourcesAreInUse()
    {
        // The pool may grow from two to three sources. The second Stamp is a single frame long and
        // must be ignored in favour of the first.
        SoundManager manager = new()
        {
            InitialPoolSize = 2, MaxPoolSize = 3,
            Sounds =
            [
                new("Stamp", Second), new("Wind", Second) { Loop = true }, new("Stamp", new SoundClip(1, 1, 44100)),
                new("Slow", Second) { Pitch = 0.5f },
            ],
        };
        Show(new SceneObject("Sounds") { manager });
        int Playing() => manager.Object.GetAllBelow<SoundSource>().Count(static source => source.IsPlaying);
        manager.PlaySound("Stamp");
        manager.PlaySound("Stamp");
        manager.PlaySound("Slow");
        Host.Step(2);
        Assert.Equal(3, Playing());
        // Three sources are busy, so this call only leaves a warning. After the 70 frames below,
        // the earlier sounds have ended and their sources are free again.
        manager.PlaySound("Stamp");
        Host.Step(70);
        Assert.Equal(0, Playing());
        // Three looping sounds take the whole pool and the fourth call causes the second warning.
        // They are still playing after 70 frames, longer than the clip, because they loop.
        for (var i = 0; i < 4; i++)
            manager.PlaySound("Wind");
        manager.PlaySound("Thunder");
        manager.PlaySound("");
        Host.Step(70);
        Assert.Equal(3, Playing());
        // The warnings are compared whole and in order, so an additional one would fail the test
        // too.
        Assert.Equal(
            [
                "SoundManager: Duplicate sound name 'Stamp' found. Only the first one will be used.",
                "SoundManager: All audio sources are in use. Some sounds won't play.",
                "SoundManager: All audio sources are in use. Some sounds won't play.",
                "SoundManager: Sound 'Thunder' not found in the sound library.",
                "SoundManager: Sound name is null or empty.",
            ],
            Host.Log.Where(static line => line.Level == LogLevel.Warning).Select(static line => line.Text.TrimEnd()));
    }

    [Fact]
    public void TheRouteDependsOnTheDeviceAndTheLearnersSetting()
    {
        AudioRouting routing = new();
        List<string> events = [];
        routing.OnRoutingChanged.AddListener(route => events.Add($"{route}"));
        routing.OnDeviceUnplugged.AddListener(() => events.Add("unplugged"));
        Show(new SceneObject("Routes") { routing });
        Assert.Equal(Routing.Speaker, routing.CurrentRouting);
        foreach (var (name, isLoss) in new[]
        {
            ("USB Headset", false), ("Kitchen Bluetooth", false), ("Speakers", true),
        })
        {
            Host.ChangeOutput(name, isLoss);
            Host.Step(150);
        }

        // This name alone tells nothing about headphones, so the route stays at Speaker and no
        // event comes until the learner's setting is made.
        Host.ChangeOutput("XM4");
        AudioRouting.IsWearingHeadphones = true;
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(150);
        // The setting isn't made again: the device is remembered from the first time and gives
        // Headphones at once.
        Host.ChangeOutput("XM4");
        Assert.Equal(
            [
                "Headphones", "Bluetooth", "unplugged", "Speaker", "Headphones", "unplugged", "Speaker", "Headphones",
            ], events);
        AudioRouting.IsWearingHeadphones = false;
        Assert.Equal(Routing.Speaker, routing.CurrentRouting);
    }

    /// <summary>A headset switches between two devices when a program opens its microphone.</summary>
    [Theory]
    [InlineData("XM4", true)]
    [InlineData("Kitchen Bluetooth", false)]
    public void ABriefDisconnectionOfAHeadsetIsIgnored(string name, bool isConfirmed)
    {
        AudioRouting routing = new();
        Show(new SceneObject("Routes") { routing });
        Host.ChangeOutput(name);
        AudioRouting.IsWearingHeadphones = isConfirmed;
        // The listener is added after the headset is connected, so the list would hold only
        // changes caused by the disconnection.
        List<Routing> routes = [];
        routing.OnRoutingChanged.AddListener(routes.Add);
        Host.ChangeOutput("Speakers", isLoss: true);
        // The headset is back after 30 frames, half a second. The 150 frames afterwards would
        // reveal a loss that was merely postponed.
        Host.Step(30);
        Host.ChangeOutput(name);
        Host.Step(150);
        Assert.Empty(routes);
        Assert.Equal(isConfirmed, AudioRouting.IsWearingHeadphones);
    }
}
