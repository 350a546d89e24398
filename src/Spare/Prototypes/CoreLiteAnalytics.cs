using Modules.Init;

namespace Tamsil.MVP;

/// <summary>For a scene that only reports: nobody is signed in. A program can have one.</summary>
public sealed class CoreLiteAnalytics : PrototypeCore
{
    protected override void WakeStep()
    {
        AddServices(new());
        ServiceManager.OverrideRecipe(static () => (IAuthenticatedUser)new DummyAuthenticatedUser());
        Begin();
    }
}
