namespace Groundwork;

/// <summary>The tags that labels read. Each function changes the text it is given, and answers it as well.</summary>
public static class TextUtils
{
    public static string MakeGenericTageCode(ref string src, string tag) => src = $"<{tag}>{src}</{tag}>";

    public static string SetRelativeFontSize(ref string src, float percentage) => MakeGenericTageCode(ref src, $"size={percentage}%");

    public static string SetColor(ref string src, Color color) => src = $"<color={color.ToHex()[..7]}>{src}</color>";
}
