/*
 * Runs random learners, each in a new host, until the minutes are over, and prints the seed and
 * message of each broken rule. A learner ends after 1500 steps or at its first fault, which
 * arrives as an InvalidOperationException; other exceptions end the run.
 */
using System.Diagnostics;
using Support.Walk;
using Tirro.Model;

namespace Figures;

/// <summary>Runs the random learner on the pages for playing, and prints broken rules. Arguments: [minutes
/// [seed]]</summary>
internal static class RandomLearnerFigures
{
    private const int StepsOfLearner = 1500;

    public static void Print(string[] args)
    {
        var minutes = args.Length > 0 ? double.Parse(args[0]) : 10;
        var seed = args.Length > 1 ? int.Parse(args[1]) : 1;
        var watch = Stopwatch.StartNew();
        var (steps, faults) = (0, 0);
        // The seed rises with each learner, so a printed seed can be passed as the second argument
        // to start with that learner.
        for (; watch.Elapsed.TotalMinutes < minutes; seed++)
        {
            using HeadlessHost host = new() { HasPendingWork = static () => true };
            using var cloud = PagesFigures.Open(host);
            CoreModelLocator.CoreModel.Swap(RandomLearner.KnowThePages);
            host.Step();
            // Clears exceptions from the setup, before the learner starts.
            host.DrainExceptions();
            RandomLearner learner = new(host, seed);
            try
            {
                while (learner.Steps < StepsOfLearner && watch.Elapsed.TotalMinutes < minutes)
                    learner.Step();
            }
            catch (InvalidOperationException fault)
            {
                faults++;
                Console.WriteLine($"Seed {seed}. {fault.Message}");
            }

            steps += learner.Steps;
        }

        Console.WriteLine($"{steps} steps in {watch.Elapsed.TotalMinutes:0.0} minutes, {faults} faults");
    }
}
