/*
 * Keeps the switch and URL of the seasonal picture in the key-value store, from which
 * GetBackgroundSprite reads them, falling back to the built-in picture.
 */
namespace RibbonRoom;

/// <summary>The background picture of the splash screen, built in or seasonal.</summary>
public sealed class SplashSceneData
{
    private const string SeasonalBackgroundEnabledKey = "USE_CONCEPT_SPLASH";
    private const string SeasonalBackgroundUrlKey = "CONCEPT_SPLASH_URL";

    [ContentReference(ContentReferenceKind.Picture)]
    public string SplashScreenBackground = "";

    public static void SaveSeasonalBackground(bool isUsed, string? url)
    {
        // An unused or blank URL becomes "", which overwrites the URL saved earlier and skips the
        // download.
        url = isUsed && !string.IsNullOrWhiteSpace(url) ? url : "";
        KeyValueStore.SetInt(SeasonalBackgroundEnabledKey, isUsed ? 1 : 0);
        KeyValueStore.SetString(SeasonalBackgroundUrlKey, url);
        if (url != "" && !ImageDownloader.IsImageDownloaded(url))
            ImageDownloader.DownloadImage(url).FireAndForget();
    }

    public Sprite GetBackgroundSprite()
    {
        if (KeyValueStore.GetInt(SeasonalBackgroundEnabledKey) != 0)
        {
            var conceptSprite = ImageDownloader.LoadDownloadedSprite(KeyValueStore.GetString(SeasonalBackgroundUrlKey));
            // The switch can be on without a loadable picture, for example while its download is
            // still running.
            if (conceptSprite != null)
                return conceptSprite;
        }
        return Sprite.Get(SplashScreenBackground);
    }
}
