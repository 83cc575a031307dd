namespace Norvane;

public static class HStringUtility
{
    public static void DoSomething() { }
}
