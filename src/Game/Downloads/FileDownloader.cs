namespace RibbonRoom;

/// <summary>Pictures from the web, kept in the data folder under the hash of their address.</summary>
public static class FileDownloader
{
    public static bool IsFileDownloaded(string url) => DataFiles.Exists(FileOf(url));

    /// <summary>A stored picture that cannot be shown goes, so that it is fetched anew.</summary>
    public static Sprite? CreateSpriteFromDisk(string url)
    {
        try
        {
            if (DataFiles.ReadBytes(FileOf(url)) is not { } bytes)
                return null;
            if (Sprite.FromPng(bytes) is { } sprite)
                return sprite;
            DataFiles.Delete(FileOf(url));
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            LogManager.LogWarning("FileDownloader stored image Error: " + failure.Message);
        }
        return null;
    }

    public static async Task<bool> DownloadAndSaveImageFromURL(string url)
    {
        var response = await Http.Send(new HttpRequest(url));
        if (!response.IsSuccess || Sprite.FromPng(response.Bytes) == null)
        {
            LogManager.LogWarning("FileDownloader Image download Error: " + (response.Error ?? "not a picture"));
            return false;
        }
        if (!DataFiles.Try("FileDownloader Image cannot be stored", () => DataFiles.WriteBytes(FileOf(url), response.Bytes)))
            return false;
        LogManager.Log("FileDownloader Image download Success: " + FileOf(url));
        return true;
    }

    // No part of the address gets into the name: it comes from outside.
    private static string FileOf(string url) => $"Downloads/{GeneralUtils.CreateMD5(url)}";
}
