using Support.Walk;

namespace Playing.Tests;

/// <summary>Uses the pages for playing at random. "Figures walk" does so for any time.</summary>
public sealed class RandomLearnerTests : ApplicationTest
{
    [Theory]
    [InlineData(1)]
    public void RandomUseKeepsThePagesConsistent(int seed)
    {
        Open("home/", RandomLearner.KnowThePages);
        RandomLearner learner = new(Host, seed);
        while (learner.Steps < 300)
            learner.Step();
    }
}
