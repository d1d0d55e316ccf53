using System.Text.RegularExpressions;

namespace RibbonRoom;

/// <summary>Checks nicknames, and shows messages about them.</summary>
public static partial class NicknameValidator
{
    public const int MinLength = 2,
        MaxLength = 20;

    private static readonly PerGame<HashSet<string>?> BlockedWords = new(static () => null);

    /// <summary>Returns the text key of the error, or null for a valid name.</summary>
    public static string? FindErrorTextKey(string name)
    {
        if (name.Length is < MinLength or > MaxLength)
            return "key_invalid_nickname";
        if (!ValidNameRegex().IsMatch(name))
            return "key_unsupported_chars";

        // Names have no spaces, so their words are separated by these characters.
        var words = name.Split('.', '_', '-');
        if (!words.Append(string.Concat(words)).Any(IsWordBlocked))
            return null;
        LogManager.Log("profanity True");
        return "key_invalid_nickname";
    }

    public static bool IsWordBlocked(string word)
    {
        BlockedWords.Value ??=
        [
            .. Assets.ReadText("makeover/blocked-words.txt").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries),
        ];
        return BlockedWords.Value.Contains(word.ToLowerInvariant());
    }

    /// <summary>Shows below the field why the name was rejected.</summary>
    internal static void ShowErrorBelowField(string errorKey, TextField field)
    {
        var reason = field.Node.GetComponentInChildren<TooltipPanel>()!;
        reason.Node.GetComponentInChildren<Label>()!.Text = Localizer.GetText(errorKey);
        reason.Open();
        field.TextChanged -= reason.Close;
        field.TextChanged += reason.Close;
    }

    /// <summary>Shows the result of a name change in the center of the screen.</summary>
    internal static void ShowCenteredToast(string textKey) =>
        CurrentGame.WarningTexts.ShowWithOptions(
            ScreenUtils.GetScreenCenterPosition(),
            Localizer.GetText(textKey),
            new()
            {
                TextStyle = WarningText.TextStyle.Avatar,
                WrapsText = true,
                HasFixedFontSize = true,
                Size = new(600, 320),
                FontSize = 70,
            }
        );

    internal static void ShowToast(string textKey, Node position) =>
        CurrentGame.WarningTexts.Show(position.WorldPosition, Localizer.GetText(textKey));

    [GeneratedRegex(@"\A[A-Za-z0-9]+([._-][A-Za-z0-9]+)*\z")]
    private static partial Regex ValidNameRegex();
}
