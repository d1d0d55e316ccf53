namespace RibbonRoom;

/// <summary>The background picture of the splash screen, built in or seasonal.</summary>
public sealed class SplashSceneData
{
    private const string UsesSeasonalBackgroundKey = "USE_CONCEPT_SPLASH";
    private const string SeasonalBackgroundUrlKey = "CONCEPT_SPLASH_URL";

    [ContentReference(ContentReferenceKind.Picture)]
    public string SplashScreenBackground = "";

    public static void SaveSeasonalBackground(bool isUsed, string? url)
    {
        url = isUsed && !string.IsNullOrWhiteSpace(url) ? url : "";
        Store.SetInt(UsesSeasonalBackgroundKey, isUsed ? 1 : 0);
        Store.SetString(SeasonalBackgroundUrlKey, url);
        if (url != "" && !ImageDownloader.IsImageDownloaded(url))
            ImageDownloader.DownloadImage(url).FireAndForget();
    }

    public Sprite GetBackgroundSprite()
    {
        if (Store.GetInt(UsesSeasonalBackgroundKey) != 0)
        {
            var conceptSprite = ImageDownloader.LoadDownloadedSprite(Store.GetString(SeasonalBackgroundUrlKey));
            if (conceptSprite != null)
                return conceptSprite;
        }
        return Sprite.Get(SplashScreenBackground);
    }
}
