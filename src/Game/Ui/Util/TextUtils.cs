/*
 * Wraps text in label markup by overwriting the caller's variable, so calls can be chained on one
 * string and the last call gives the outermost tag. SetTextGemCost and AnimateText write to a
 * label instead.
 */
namespace VevazAzovaz.Ui;

/// <summary>The tags that labels read. Each function changes the text it is given, and answers it as well.</summary>
public static class TextUtils
{
    public static string MakeGenericTageCode(ref string src, string tag) => src = $"<{tag}>{src}</{tag}>";

    public static string MakeBold(ref string src) => MakeGenericTageCode(ref src, "b");

    public static string MakeUnderline(ref string src) => MakeGenericTageCode(ref src, "u");

    public static string SetRelativeFontSize(ref string src, float percentage) => MakeGenericTageCode(ref src, $"size={percentage}%");

    public static string SetFontSize(ref string src, float fontSize) => MakeGenericTageCode(ref src, $"size={fontSize}");

    /// <summary>
    /// Only the first seven characters of the hex text are used; a shorter text would throw.
    /// </summary>
    public static string SetColor(ref string src, Color color) => src = $"<color={color.ToHex()[..7]}>{src}</color>";

    public static string SetGradient(ref string src, string gradientName) => src = $"<gradient=\"{gradientName}\">{src}</gradient>";

    public static string AddSprite(ref string src, int index = 0) => src = $"<sprite={index}>{src}";

    public static void SetTextGemCost(Label text, int gemCost)
    {
        string gem = "";
        AddSprite(ref gem);
        // The size tag closes before the cost is added, so 90 percent applies to the sprite and
        // not to the number.
        text.Text = SetRelativeFontSize(ref gem, 90) + gemCost;
    }

    public static void AnimateText(Label text, string value, float secondsPerChar)
    {
        text.Text = value;
        // Turns seconds per character into characters per second: 0.05 gives 20.
        text.Reveal(1 / secondsPerChar).Forget();
    }
}
