namespace RibbonRoom;

/// <summary>
/// The publisher's logo. Builds for another publisher have their own pictures: startup/{Company} and startup/{Company}_bg.
/// </summary>
public sealed class CompanyLogo : Component
{
    private const string DefaultCompany = "TavrelGames";
    private const float CompanyLogoWidthFraction = 0.7f;

    public Picture Background = null!;
    public Node Logo = null!;

    protected override void OnCreate()
    {
        var company = BuildConfig.Instance.Company;
        if (company is "" or DefaultCompany)
            return;
        if (Sprite.Exists($"startup/{company}_bg"))
            Background.Sprite = Sprite.Get($"startup/{company}_bg");
        else
            LogManager.LogWarning($"TavrelSplash: no background startup/{company}_bg; keeping default background.");
        if (!Sprite.Exists($"startup/{company}"))
        {
            LogManager.LogWarning($"TavrelSplash: no logo startup/{company}; keeping default logo.");
            return;
        }
        Logo.SetActive(false);
        var companyLogo = Sprite.Get($"startup/{company}");
        var width = CompanyLogoWidthFraction * Screen.Width;
        new Node("CompanyLogo", Node) { Size = new(width, width * companyLogo.Size.Y / companyLogo.Size.X) }
            .AddComponent<Picture>()
            .Sprite = companyLogo;
    }
}
