namespace Tests.PopupsTests;

/// <summary>Popups that need a rule of their own must not be added without it.</summary>
public class PopupRowTests
{
    private static readonly Type[] Classes = typeof(BasePopup).Assembly.GetTypes();

    [Fact]
    public void Every_popup_class_has_a_view()
    {
        string views = string.Concat(Assets.ListFiles("views", "*.xml").Select(Assets.ReadText));
        Assert.Empty(
            from type in Classes
            where type.IsSubclassOf(typeof(BasePopup)) && !type.IsAbstract
            where !System.Text.RegularExpressions.Regex.IsMatch(views, $"class=\"[^\"]*\\b{type.Name}\\b")
            select type.Name
        );
    }
}
