/*
 * Finds all concrete popup classes by reflection and searches the joined text of the view files
 * for a class attribute with each name, so a popup without a view fails by name.
 */
namespace Tests.PopupsTests;

public class PopupViewTests
{
    private static readonly Type[] TypesInGameAssembly = typeof(BasePopup).Assembly.GetTypes();

    [Fact]
    public void EveryPopupClassHasAView()
    {
        string views = string.Concat(Assets.ListFiles("views", "*.xml").Select(Assets.ReadText));
        Assert.Empty(
            from type in TypesInGameAssembly
            where type.IsSubclassOf(typeof(BasePopup)) && !type.IsAbstract
            where !System.Text.RegularExpressions.Regex.IsMatch(views, $"class=\"[^\"]*\\b{type.Name}\\b")
            select type.Name
        );
    }
}
