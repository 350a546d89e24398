using Modules.Init;

namespace Tamsil.MVP;

/// <summary>Services for a scene that only needs analytics, without a user. There can be one per program.</summary>
public sealed class CoreLiteAnalytics : PrototypeCore
{
    protected override void WakeStep()
    {
        AddServices(new());
        ServiceManager.OverrideRecipe(static () => (IAuthenticatedUser)new DummyAuthenticatedUser());
        StartServices();
    }
}
