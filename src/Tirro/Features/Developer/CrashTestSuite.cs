using Modules.Init;

namespace Modules.UI.Developer;

/// <summary>Ends the program at once, to see whether the report of it arrives. What is merely thrown is caught
/// somewhere.</summary>
public static class CrashTestSuite
{
    public static async Task Crash()
    {
        Exception error = new("This is a test crash, ignore.");
        Log.Error(error);
        await (await ServiceManager.Get<Backend.Cloud>()).SettleAsync();
        Environment.FailFast(error.Message, error);
    }
}
