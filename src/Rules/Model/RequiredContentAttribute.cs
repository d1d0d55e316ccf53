namespace RibbonRoom;

/// <summary>
/// Marks a member that needs a value in the content, and describes the consequence if it is missing: <c>[RequiredContent("the item has no
/// price")]</c>. <c>./dev content</c> reports members that are missing, empty or below 1.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RequiredContentAttribute(string consequenceIfMissing) : Attribute
{
    public string ConsequenceIfMissing { get; } = consequenceIfMissing;
}
