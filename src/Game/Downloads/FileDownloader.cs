namespace VevazAzovaz.Downloads;

/// <summary>Pictures from the web, kept in the data folder under the hash of their address.</summary>
public static class FileDownloader
{
    public static bool IsFileDownloaded(string url) => DataFiles.Exists(FileOf(url));

    public static Sprite? CreateSpriteFromDisk(string url) => DataFiles.ReadBytes(FileOf(url)) is { } bytes ? Sprite.FromPng(bytes) : null;

    public static async Task<bool> DownloadAndSaveImageFromURL(string url)
    {
        var response = await Http.Send(new HttpRequest(url));
        if (!response.IsSuccess || Sprite.FromPng(response.Bytes) == null)
        {
            LogManager.LogWarning("FileDownloader Image download Error: " + (response.Error ?? "not a picture"));
            return false;
        }
        DataFiles.WriteBytes(FileOf(url), response.Bytes);
        LogManager.Log("FileDownloader Image download Success: " + FileOf(url));
        return true;
    }

    // No part of the address gets into the name: it comes from outside.
    private static string FileOf(string url) => $"Downloads/{GeneralUtils.CreateMD5(url)}";
}
