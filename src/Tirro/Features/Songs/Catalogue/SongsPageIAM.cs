/*
 * Waits until the profile and the app are ready, then decides from a stored flag, a remote switch
 * and the session count whether to greet the learner, and finally stores the flag so that later
 * starts stop early.
 */
using Modules.Init;
using Orvo.Remoting;
using Orvo.Usage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>An in-app message (IAM) that greets returning learners once, if the remote configuration enables
/// it.</summary>
public sealed class SongsPageIAM : Behaviour
{
    private const int SessionsOfAReturningLearner = 3;

    public async Task Init()
    {
        var model = CoreModelLocator.CoreModel;
        await model.WaitFor(static m => m.ProfileLoaded);
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        if (model.Value.ProgressionData.HasSeenHomePageIAM)
            return;
        var config = await ServiceManager.DependOn<IRemoteConfig>(typeof(SongsPageIAM));
        // While the switch is off, Init returns before it sets the flag, so the greeting can still
        // appear once the switch is turned on.
        if (!config.GetBool("t3_show_homepage_iam"))
            return;
        if (UsageManager.SessionCountTotal >= SessionsOfAReturningLearner)
            await ShowIAM();
        // Learners who are new when the greeting is enabled never see it.
        model.CursorProgressionData().Swap(static data => data with { HasSeenHomePageIAM = true });
    }

    public static async Task ShowIAM()
    {
        await ServiceManager.DependOn<PopupManager>(typeof(SongsPageIAM));
        await PopupManager.WaitForPendingPopups;
        // The popup isn't awaited, so Init goes on to store the flag without waiting for the
        // learner to answer.
        _ = ModalPopup.Show(
            PopupFrame.Medal("ukulele"), "Good to see you again!",
            "Coming back is what makes playing easy. Tune your ukulele first, and everything sounds better.",
            "Let's play");
    }

    protected override void StartStep() => Init().LogErrors();
}
