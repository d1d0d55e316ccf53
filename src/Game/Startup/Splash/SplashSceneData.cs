namespace RibbonRoom;

/// <summary>
/// The splash screen's background: the built-in picture, or a seasonal one that the remote configuration named at an earlier start.
/// </summary>
public sealed class SplashSceneData
{
    private const string UseConceptSplashKey = "USE_CONCEPT_SPLASH";
    private const string ConceptSplashUrlKey = "CONCEPT_SPLASH_URL";

    [ContentReference(ContentReferenceKind.Picture)]
    public string SplashScreenBackground = "";

    public static void SaveConceptSplash(bool use, string? url)
    {
        url = use && !string.IsNullOrWhiteSpace(url) ? url : "";
        Store.SetInt(UseConceptSplashKey, use ? 1 : 0);
        Store.SetString(ConceptSplashUrlKey, url);
        if (url != "" && !ImageDownloader.IsDownloaded(url))
            ImageDownloader.Download(url).FireAndForget();
    }

    public Sprite GetBackgroundSprite()
    {
        if (Store.GetInt(UseConceptSplashKey) != 0)
        {
            var conceptSprite = ImageDownloader.LoadSprite(Store.GetString(ConceptSplashUrlKey));
            if (conceptSprite != null)
                return conceptSprite;
        }
        return Sprite.Get(SplashScreenBackground);
    }
}
