using Support.Walk;

namespace Playing.Tests;

/// <summary>What nobody thinks of. "Figures walk" goes on for as long as one likes.</summary>
public sealed class RandomLearnerTests : ApplicationTest
{
    [Theory]
    [InlineData(1)]
    public void WhateverALearnerDoesThePagesStayTrue(int seed)
    {
        Open("home/", RandomLearner.KnowThePages);
        RandomLearner learner = new(Host, seed);
        while (learner.Steps < 300)
            learner.Step();
    }
}
