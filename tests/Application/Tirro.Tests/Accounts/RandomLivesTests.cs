using Support.Walk;

namespace Tirro.Tests;

/// <summary>Learners use two computers for days, at random. "Figures lives" does so for any time, and with a
/// server.</summary>
public sealed class RandomLivesTests
{
    [Theory]
    [InlineData(1)]
    public void RandomDaysLoseNoProgress(int seed)
    {
        var folder = Directory.CreateTempSubdirectory("lives-").FullName;
        using (RandomLives lives = new(folder, Path.Combine(folder, "cloud.db"), seed))
        {
            while (lives.Steps < 60)
                lives.Step();
        }

        Directory.Delete(folder, recursive: true);
    }
}
