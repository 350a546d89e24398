using System.Diagnostics;
using System.Globalization;
using System.Runtime;
using Tirro.Shell;

namespace Tirro;

/// <summary>Prints the time from the start of the process to each step of the start, and ends the program when the
/// first page can be used.</summary>
public sealed class StartupTimer : Behaviour
{
    private static readonly List<(string Step, DateTime Time)> CompletedSteps = [];

    private readonly Queue<(string Step, Func<bool> IsDone)> _pendingSteps = new(
    [
        ("main scene", static () => TirroLogic.Instance is not null),
        ("profile", static () => TirroLogic.Instance is { Sync.ModelSyncReady.IsResolved: true }),
        ("first page", static () => IsOnboardingShown || TirroLogic.Instance is { AppReadyPromise.IsResolved: true }),
        ("usable", static () => IsOnboardingShown
            || Stage.Running.Renderer.HitTest(Stage.Running.Surface.Size / 2)?.Object.GetAbove<PageView>()
                is { Visible: true, Interactive: true }),
    ]);

    /// <summary>Whether the onboarding is shown, which a new learner sees in place of a page.</summary>
    private static bool IsOnboardingShown => PopupManager.Instance is { IsPopupShown: true };

    /// <summary>Records the time of a step. It is printed at the end, since printing takes time itself.</summary>
    public static void Record(string step) => CompletedSteps.Add((step, DateTime.UtcNow));

    protected override void LateStep()
    {
        while (_pendingSteps.TryPeek(out var next) && next.IsDone())
            Record(_pendingSteps.Dequeue().Step);
        if (_pendingSteps.Count > 0)
            return;
        using var process = Process.GetCurrentProcess();
        var begin = process.StartTime.ToUniversalTime();
        foreach (var (step, time) in CompletedSteps)
        {
            Console.WriteLine(string.Create(
                CultureInfo.InvariantCulture, $"{step}: {(time - begin).TotalMilliseconds:0} ms"));
        }

        Console.WriteLine($"memory: {process.WorkingSet64 >> 20} MB");
        Console.WriteLine($"allocated: {GC.GetTotalAllocatedBytes() >> 20} MB");
        Console.WriteLine($"compiled: {JitInfo.GetCompiledMethodCount()} methods");
        Console.WriteLine($"compiling: {JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds:0} ms");
        Enabled = false;
        Stage.Running.Quit();
    }
}
