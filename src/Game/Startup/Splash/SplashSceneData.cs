namespace RibbonRoom;

/// <summary>The background picture of the splash screen, built in or seasonal.</summary>
public sealed class SplashSceneData
{
    private const string UseConceptSplashKey = "USE_CONCEPT_SPLASH";
    private const string ConceptSplashUrlKey = "CONCEPT_SPLASH_URL";

    [ContentReference(ContentReferenceKind.Picture)]
    public string SplashScreenBackground = "";

    public static void SaveConceptSplash(bool isUsed, string? url)
    {
        url = isUsed && !string.IsNullOrWhiteSpace(url) ? url : "";
        Store.SetInt(UseConceptSplashKey, isUsed ? 1 : 0);
        Store.SetString(ConceptSplashUrlKey, url);
        if (url != "" && !ImageDownloader.IsImageDownloaded(url))
            ImageDownloader.DownloadImage(url).FireAndForget();
    }

    public Sprite GetBackgroundSprite()
    {
        if (Store.GetInt(UseConceptSplashKey) != 0)
        {
            var conceptSprite = ImageDownloader.LoadDownloadedSprite(Store.GetString(ConceptSplashUrlKey));
            if (conceptSprite != null)
                return conceptSprite;
        }
        return Sprite.Get(SplashScreenBackground);
    }
}
