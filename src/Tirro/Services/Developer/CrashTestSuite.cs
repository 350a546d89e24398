using Modules.Init;

namespace Modules.UI.Developer;

/// Ends the program the way that a fault would which nobody catches, to see whether its report arrives.
public static class CrashTestSuite
{
    public static async Task Crash()
    {
        Exception error = new("This is a test crash, ignore.");
        Log.Error(error);
        await (await ServiceManager.Get<Backend.Cloud>()).SettleAsync();
        new Thread(() => throw error).Start();
    }
}
