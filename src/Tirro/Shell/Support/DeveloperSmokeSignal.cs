/*
 * Counts taps on its object and, when seven fall within three seconds, asks two services for a
 * smoke signal, each once it is available.
 */
using Modules.CloudWorkflows;
using Modules.Init;
using Orvo.Workflow;

namespace Modules.UI.Developer;

/// <summary>After seven quick taps, reports this device to the workflow servers, so that a developer finds it among all
/// others.</summary>
public sealed class DeveloperSmokeSignal : Behaviour, IPointerClick
{
    private const int TapCount = 7;
    private const double MaxSecondsForTaps = 3;

    private int _clickCounter;
    private double _clickStartTime;

    public void PointerClick(PointerEvent pointer)
    {
        var now = Stage.Running.Clock.Time;
        if (_clickCounter == 0)
            _clickStartTime = now;
        if (++_clickCounter < TapCount)
            return;
        // The count restarts even if the seventh tap came too late, so a slow series is dropped
        // whole. Taps at 0, 1, 2 and so on up to 6 seconds send nothing, and the eighth starts a
        // new window.
        _clickCounter = 0;
        if (now < _clickStartTime + MaxSecondsForTaps)
            SendSmokeSignal();
    }

    public static void SendSmokeSignal()
    {
        ServiceManager.DependOn<ISmokeSignalClient>(typeof(DeveloperSmokeSignal))
            .Then(static client => client.SendSmokeSignal().LogErrors());
        ServiceManager.DependOn<WorkflowVirtualMachine>(typeof(DeveloperSmokeSignal))
            .Then(static machine => machine.SendSmokeSignal());
    }
}
