/*
 * Stores a color as four floats and converts it from text, to text and to Skia's color type.
 * TryParse brings each accepted form to eight hex digits before it splits them into channels, and
 * Parse only adds the exception. Channels may leave the range 0 to 1 in between, because ToHex and
 * ToSkia limit them in ToByte.
 */
using System.Globalization;
using SkiaSharp;

namespace Engine;

/// <summary>Red, green, blue and opacity, each from 0 to 1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1f)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Transparent = new(0, 0, 0, 0);

    /// <summary>Parses "#RGB", "#RRGGBB" or "#RRGGBBAA", with or without the hash sign.</summary>
    public static Color Parse(string text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"'{text}' is not a color such as #4A1862");

    public static bool TryParse(string text, out Color color)
    {
        var hex = text switch
        {
            "red" => "D32F2F",
            "orange" => "E07800",
            "yellow" => "B59500",
            "green" => "2E8B3D",
            "cyan" => "0097A7",
            _ => text.TrimStart('#'),
        };
        // Doubles each digit, so "4A1" becomes "44AA11", and the next step completes it to the
        // opaque "44AA11FF".
        if (hex.Length == 3)
            hex = $"{hex[0]}{hex[0]}{hex[1]}{hex[1]}{hex[2]}{hex[2]}";
        if (hex.Length == 6)
            hex += "FF";
        // The length is checked as well, because "12345" is a valid hexadecimal number but not a
        // color.
        if (!uint.TryParse(hex, NumberStyles.HexNumber, null, out var bits) || hex.Length != 8)
        {
            color = White;
            return false;
        }
        var (red, green, blue, alpha) = (bits >> 24, bits >> 16 & 255, bits >> 8 & 255, bits & 255);
        color = new Color(red / 255f, green / 255f, blue / 255f, alpha / 255f);
        return true;
    }

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color Lerp(Color a, Color b, float t) =>
        new(Maths.Lerp(a.R, b.R, t), Maths.Lerp(a.G, b.G, t), Maths.Lerp(a.B, b.B, t), Maths.Lerp(a.A, b.A, t));

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public string ToHex() => $"#{ToByte(R):X2}{ToByte(G):X2}{ToByte(B):X2}{ToByte(A):X2}";

    internal SKColor ToSkia(float alpha = 1f) => new(ToByte(R), ToByte(G), ToByte(B), ToByte(A * alpha));

    /// <summary>
    /// The cast cuts off decimals, so adding 0.5 rounds to the nearest byte: 0.5 becomes 127.5 +
    /// 0.5 = 128.
    /// </summary>
    private static byte ToByte(float fraction) => (byte)(Maths.Clamp01(fraction) * 255f + 0.5f);
}
