/*
 * Replaces the default splash pictures with those of the company named in BuildConfig. OnCreate
 * builds the sprite names from that company and handles background and logo separately, so one can
 * be replaced while the other keeps its default and logs a warning.
 */
namespace RibbonRoom;

/// <summary>
/// The publisher's logo. Builds for another publisher have their own pictures: startup/{Company} and startup/{Company}_bg.
/// </summary>
public sealed class CompanyLogo : Component
{
    private const string DefaultCompany = "TavrelGames";
    private const float LogoWidthFractionOfScreen = 0.7f;

    public Picture Background = null!;
    public Node Logo = null!;

    protected override void OnCreate()
    {
        var company = BuildConfig.Instance.Company;
        // An empty name or the default company keeps the pictures already in the scene, without a
        // warning.
        if (company is "" or DefaultCompany)
            return;
        ShowCompanyBackground($"startup/{company}_bg");
        ShowCompanyLogo($"startup/{company}");
    }

    private void ShowCompanyBackground(string spriteName)
    {
        if (Sprite.Exists(spriteName))
            Background.Sprite = Sprite.Get(spriteName);
        else
            LogManager.LogWarning($"TavrelSplash: no background {spriteName}; keeping default background.");
    }

    private void ShowCompanyLogo(string spriteName)
    {
        if (!Sprite.Exists(spriteName))
        {
            LogManager.LogWarning($"TavrelSplash: no logo {spriteName}; keeping default logo.");
            return;
        }
        // The default logo is hidden only once the replacement is known to exist, so the screen is
        // not left without a logo.
        Logo.SetActive(false);
        var companyLogo = Sprite.Get(spriteName);
        var width = LogoWidthFractionOfScreen * Screen.Width;
        // Keeps the proportions of the sprite: on a screen 1000 wide, the logo is 700 wide, and a
        // 400 by 200 sprite becomes 350 high.
        var height = width * companyLogo.Size.Y / companyLogo.Size.X;
        new Node("CompanyLogo", Node) { Size = new(width, height) }
            .AddComponent<Picture>()
            .Sprite = companyLogo;
    }
}
