using Modules.Init;

namespace Modules.UI.Developer;

/// <summary>Crashes the program on purpose, to test whether the crash report arrives. An exception alone would be
/// caught somewhere.</summary>
public static class CrashTestSuite
{
    /// <summary>Logs an error, waits until the cloud has finished its tasks, and crashes.</summary>
    public static async Task Crash()
    {
        Exception error = new("This is a test crash, ignore.");
        Log.Error(error);
        await (await ServiceManager.Get<Backend.Cloud>()).SettleAsync();
        Environment.FailFast(error.Message, error);
    }
}
