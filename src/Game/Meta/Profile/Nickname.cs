using System.Text.RegularExpressions;

namespace RibbonRoom;

/// <summary>What a nickname may be.</summary>
public static partial class Nickname
{
    public const int MinLength = 2,
        MaxLength = 20;

    private static HashSet<string>? _blockedWords;

    /// <summary>The key of the text that says why the name is refused; null for a good one.</summary>
    public static string? Fault(string name)
    {
        if (name.Length is < MinLength or > MaxLength)
            return "key_invalid_nickname";
        if (!Pattern().IsMatch(name))
            return "key_unsupported_chars";

        // A name has no spaces, so its words are what stands between its separators.
        var words = name.Split('.', '_', '-');
        if (!words.Append(string.Concat(words)).Any(IsProfanity))
            return null;
        LogManager.Log("profanity True");
        return "key_invalid_nickname";
    }

    public static bool IsProfanity(string word) =>
        (
            _blockedWords ??= [.. Assets.Text("makeover/blocked-words.txt").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)]
        ).Contains(word.ToLowerInvariant());

    /// <summary>Says below the field why its name is refused, until she changes it or presses elsewhere.</summary>
    internal static void Refuse(string key, TextField field)
    {
        var reason = field.Node.GetInChildren<TapBubble>()!;
        reason.Node.GetInChildren<Label>()!.Text = Localizer.Text(key);
        reason.Open();
        field.Changed -= reason.Close;
        field.Changed += reason.Close;
    }

    /// <summary>What came of a new name, in the middle of the screen and in as many lines as it needs.</summary>
    internal static void Tell(string key) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.ThrowWithOptions(
            ScreenUtils.GetScreenCenterPosition(),
            Localizer.Text(key),
            new()
            {
                MaterialOption = WarningText.MaterialOption.Avatar,
                EnableWrapping = true,
                DisableAutosize = true,
                SizeDelta = new(600, 320),
                FontSize = 70,
            }
        );

    internal static void Toast(string key, Node at) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(at.WorldPosition, Localizer.Text(key));

    [GeneratedRegex(@"\A[A-Za-z0-9]+([._-][A-Za-z0-9]+)*\z")]
    private static partial Regex Pattern();
}
