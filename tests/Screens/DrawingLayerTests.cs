/*
 * Searches the static fields of Node's assembly and the game assemblies by reflection, to check
 * that a layer's name is declared once, in SortingLayer.
 */
using System.Reflection;

namespace Tests.ScreensTests;

public sealed class DrawingLayerTests
{
    /// <summary>A second list of layers could miss one, or have another order.</summary>
    [Theory]
    [InlineData("BoardItemAction")]
    [InlineData("BoardCloud")]
    public void TheCodeContainsTheNameOfALayerOnlyOnce(string layerName)
    {
        // A constant counts by its name or its text. IsLiteral is tested first because
        // GetRawConstantValue throws on other fields.
        var declarations =
            from assembly in new[] { typeof(Node).Assembly }.Concat(GameBoot.GameAssemblies)
            from type in assembly.GetTypes()
            from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
            where field.IsLiteral && (field.Name == layerName || field.GetRawConstantValue() is string text && text == layerName)
            select $"{type.Name}.{field.Name}";

        Assert.Equal([$"SortingLayer.{layerName}"], declarations);
    }
}
