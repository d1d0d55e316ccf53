namespace RibbonRoom;

/// <summary>Downloads images from the web and stores them in the data folder.</summary>
public static class ImageDownloader
{
    public static bool IsImageDownloaded(string url) => PlayerDataFiles.Exists(GetImageFilePath(url));

    /// <summary>Returns the stored image, or null if there is none. A damaged file is deleted.</summary>
    public static Sprite? LoadDownloadedSprite(string url)
    {
        try
        {
            var bytes = PlayerDataFiles.ReadBytes(GetImageFilePath(url));
            if (bytes == null)
                return null;
            var sprite = Sprite.CreateFromPng(bytes);
            if (sprite == null)
                PlayerDataFiles.Delete(GetImageFilePath(url));
            return sprite;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            LogManager.LogWarning("FileDownloader stored image Error: " + failure.Message);
            return null;
        }
    }

    public static async Task<bool> DownloadImage(string url)
    {
        var response = await Http.Send(new HttpRequest(url));
        if (!response.IsSuccess || Sprite.CreateFromPng(response.Bytes) == null)
        {
            LogManager.LogWarning("FileDownloader Image download Error: " + (response.Error ?? "not a picture"));
            return false;
        }
        var isStored = PlayerDataFiles.TryFileActionOrLogError("FileDownloader Image cannot be stored", () =>
            PlayerDataFiles.WriteBytes(GetImageFilePath(url), response.Bytes)
        );
        if (!isStored)
            return false;
        LogManager.Log("FileDownloader Image download Success: " + GetImageFilePath(url));
        return true;
    }

    // The file name is a hash, because the URL may contain any characters.
    private static string GetImageFilePath(string url) => $"Downloads/{GeneralUtils.ComputeMd5Hash(url)}";
}
