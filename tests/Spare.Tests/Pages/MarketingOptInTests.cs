/*
 * Runs the marketing consent page inside the opened application. The test looks up the current
 * country, links an email account, and shows a page whose locale list either contains that country
 * or doesn't. It then confirms the page and checks which way it leaves and whether the email
 * reaches the user's attributes.
 */
using Backend;
using Modules.CloudWorkflows;
using Modules.Geo;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.UI.Visual;
using Ostra.Cloud.Firebase;
using Tirro.UI;

namespace Spare.Tests;

public sealed class MarketingOptInTests : ApplicationTest
{
    [Theory]
    [InlineData(true, false, "next")]
    [InlineData(false, true, "result")]
    public void PreselectsTheSwitchBySomeCountries(bool isKnownCountry, bool isSigningUp, string way)
    {
        Open();
        var country = Wait(Geo.GetCountryAsync());
        // The account needs an email before the page is confirmed, because the last check expects
        // that address in the attributes. The inner Wait gets the service, the outer one the
        // finished link.
        Wait(Wait(ServiceManager.Get<IAuthenticationService>().GetTask()).LinkCredentials(new TestCredentials()).GetTask());
        List<string> ways = [];
        var row = Rows.Switch("mail", "News", static () => false, static _ => { });
        TirroMarketingEmailOptIn page = new()
        {
            PretickLocales = [isKnownCountry ? country : "Nowhere"], OptInToggle = row.GetBelow<ToggleButton>(),
            SignUpStarted = isSigningUp,
            OnToNextPage = { () => ways.Add("next") }, OnShowResultPage = { () => ways.Add("result") },
        };
        Show(new SceneObject("Consent") { page, row });
        // The row itself starts switched off, so a switch that is on here was set by the page.
        Assert.Equal(isKnownCountry, page.OptInToggle!.State);
        // The call leaves the preselected choice as it is and moves on, so the stored email
        // depends on the country alone.
        page.MarketingOptInToggle();
        Host.StepUntil(() => ways.Count > 0);
        Assert.Equal([way], ways);
        var attributes = Wait(ServiceManager.Get<IMutableObservable<UserAttributes>>().GetTask());
        // The attributes may change after the page has moved on, hence the wait.
        Host.WaitUntil(() => attributes.Value.email == (isKnownCountry ? "ann@example.org" : null));
    }

    private sealed class TestCredentials : IUsernamePasswordCredentials
    {
        public string Username => "ann@example.org";

        public string Password => "four strings";

        public EmailCredential GetFirebaseLoginCredential() => new(Username, Password);
    }
}
