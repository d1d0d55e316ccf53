using System.Text.RegularExpressions;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Colors of a drawing that can be exchanged together, grouped in families of related shades. Each family begins with its main color,
/// which is replaced by the new color. The other colors of the family keep their difference to the main color.
/// </summary>
internal sealed partial class PaletteSwap
{
    private const float HueDifferenceFactor = 0.5f,
        SaturationRatioExponent = 0.3f;

    private readonly string[] _dyedSlotPrefixes;
    private readonly Dictionary<string, SKColor> _mainColorsByShade = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="on">Prefixes of the slots that are dyed, or null for all parts.</param>
    /// <param name="families">Each family is a list of colors separated by spaces.</param>
    public PaletteSwap(string? on, string[] families)
    {
        _dyedSlotPrefixes = on?.Split(' ') ?? [];
        foreach (var family in families.Select(family => family.Split(' ')))
        foreach (var color in family)
            _mainColorsByShade[color] = SKColor.Parse(family[0]);
    }

    public static IEnumerable<string> FindColors(string svg) => HexColorPattern().Matches(svg).Select(match => match.Value);

    /// <summary>Replaces all colors in one pass, so that no dye changes the result of another dye.</summary>
    public static string ReplaceColors(string svg, IReadOnlyList<(PaletteSwap Dye, string Color)> dyes) =>
        HexColorPattern()
            .Replace(svg, match =>
            {
                foreach (var (dye, color) in dyes)
                    if (dye._mainColorsByShade.TryGetValue(match.Value, out var main))
                        return GetDyedShade(SKColor.Parse(match.Value), main, SKColor.Parse(color));
                return match.Value;
            });

    public bool AffectsFigurePiece(FigureRig.Piece piece)
    {
        var isSlotDyed =
            _dyedSlotPrefixes.Length == 0
            || _dyedSlotPrefixes.Any(prefix => piece.Slot?.StartsWith(prefix, StringComparison.Ordinal) == true);
        return isSlotDyed && piece.Colors.Any(_mainColorsByShade.ContainsKey);
    }

    private static string GetDyedShade(SKColor shade, SKColor mainColor, SKColor newMainColor)
    {
        shade.ToHsl(out var hue, out var saturation, out var lightness);
        mainColor.ToHsl(out var mainHue, out var mainSaturation, out var mainLightness);
        newMainColor.ToHsl(out var newMainHue, out var newMainSaturation, out var newMainLightness);

        var hueDifference = GetShortestRotation(hue - mainHue);
        var newHue = (newMainHue + hueDifference * HueDifferenceFactor + 360) % 360;
        var newSaturation = newMainSaturation * MathF.Pow(saturation / mainSaturation, SaturationRatioExponent);
        var newLightness = GetDyedLightness(lightness, mainLightness, newMainLightness);
        var result = SKColor.FromHsl(newHue, MathF.Min(100, newSaturation), newLightness);
        return $"#{result.Red:X2}{result.Green:X2}{result.Blue:X2}";

        static float GetShortestRotation(float degrees) => (degrees + 540) % 360 - 180;
    }

    private static float GetDyedLightness(float lightness, float mainLightness, float newMainLightness)
    {
        var isDarkerShade = lightness < mainLightness;
        if (isDarkerShade)
            return lightness * newMainLightness / mainLightness;
        // A bright main color leaves less room for lighter shades, so their difference to the main color is reduced.
        var roomForLighterShades = 100 - mainLightness;
        var newRoomForLighterShades = 100 - newMainLightness;
        var keptDifferenceShare = MathF.Min(1, newRoomForLighterShades / roomForLighterShades);
        return newMainLightness + (lightness - mainLightness) * keptDifferenceShare;
    }

    [GeneratedRegex("(?<=\")#[0-9A-Fa-f]{6}(?=\")")]
    private static partial Regex HexColorPattern();
}
