using System.Text;

namespace RibbonRoom;

/// <summary>Opens a mail to support in the player's mail program.</summary>
public static class SupportMail
{
    /// <summary>
    /// A mail link cannot carry a whole save, so the save goes into this file, and the mail names it and the log. It lies beside the log,
    /// because no start may wait for the program that it was opened in.
    /// </summary>
    public const string SaveFileName = "log/support-save.txt";

    public static void Open(string postscript = "", bool withSave = true)
    {
        var mail = MasterController.Instance.GameConfig.MailData;
        var analytics = SDKController.Instance?.AnalyticsEntity;
        var version = $"v{App.Version}_{BuildConfig.Instance.BuildNumber} - {GeneralUtils.GetPlatformName()}";
        var subject =
            $"{mail.SubjectSupport} ( {MasterController.GetDeviceUniqueIdentifier()} | {version} - "
            + $"{analytics?.RemoteConfigEntity?.Country} )";

        var body = new StringBuilder(Localizer.Text("key_getting_touch_mail"));
        var files = new List<string>();
        if (withSave && DataFiles.Exists(LogFile.Name))
            files.Add(DataFiles.PathOf(LogFile.Name));
        if (withSave && MasterController.Instance.BoardEntity is { } record && TryWriteSave(record, analytics))
            files.Add(DataFiles.PathOf(SaveFileName));
        if (files.Count > 0)
        {
            body.Append('\n')
                .Append(Localizer.Text("key_descr_problem_mail"))
                .Append('\n', 11)
                .Append('-', 52)
                .Append('\n')
                .Append(Localizer.Text("key_provide_support_mail"))
                .Append('\n')
                .AppendJoin('\n', files);
        }
        // Mails end their lines like this on every system.
        var text = (body + postscript).ReplaceLineEndings("\r\n");
        Device.OpenAddress($"mailto:{mail.Email}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(text)}");
        TellAddress(mail.Email);
    }

    /// <summary>Nobody can say whether a mail program answers, and who reads mail in a browser often has none.</summary>
    private static void TellAddress(string address)
    {
        Device.Clipboard = address;
        var master = MasterController.Instance;
        master.CommonFactoryService.WarningTextFactory.ThrowWithOptionsCreate(
            Camera.ToWorld(new(Screen.Width / 2, 210)),
            Localizer.Text("key_support_address", address),
            // The only screen that lies above the splash and outlives it.
            master.Node.GetInChildren<UnsavedNotice>()!.Node,
            new()
            {
                MaterialOption = WarningText.MaterialOption.Avatar,
                EnableWrapping = true,
                SizeDelta = new(1040, 320),
                SortingData = new(SortingLayerManager.TopLayer, 31_100),
            }
        );
    }

    private static bool TryWriteSave(BoardEntity record, AnalyticsEntity? analytics)
    {
        static string Packed(object? part) => part != null && JsonUtils.GetJsonString(part) is { } json ? JsonUtils.Compress(json) : "";

        return DataFiles.Try($"{SaveFileName} cannot be written", () =>
            DataFiles.WriteText(SaveFileName, Packed(record) + "\n" + Packed(analytics))
        );
    }
}
