namespace RibbonRoom;

/// <summary>The splash's background: the game's own, or a seasonal one that the remote configuration named at an earlier start.</summary>
public sealed class SplashSceneData
{
    private const string UseConceptSplashKey = "USE_CONCEPT_SPLASH";
    private const string ConceptSplashUrlKey = "CONCEPT_SPLASH_URL";

    [ContentReference(ContentReferenceKind.Picture)]
    public string SplashScreenBackground = "";

    public static void RememberConceptSplash(bool use, string? address)
    {
        address = use && !string.IsNullOrWhiteSpace(address) ? address : "";
        Store.SetInt(UseConceptSplashKey, use ? 1 : 0);
        Store.SetString(ConceptSplashUrlKey, address);
        if (address != "" && !FileDownloader.IsFileDownloaded(address))
            FileDownloader.DownloadAndSaveImageFromURL(address).Forget();
    }

    public Sprite GetSplashScreen() =>
        (Store.GetInt(UseConceptSplashKey) == 0 ? null : FileDownloader.CreateSpriteFromDisk(Store.GetString(ConceptSplashUrlKey)))
        ?? Sprite.Get(SplashScreenBackground);
}
